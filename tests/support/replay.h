#pragma once

#include "tests/support/test_game.h"

// Repeats the game's last request as the server does: somebody logs in with nothing but the state from before it, an hour
// earlier, and carries the same operation out at the same time. The states after both have to agree to the byte.
//
//     game.Metagame().InventoryEngine->TryCraftItem(potion);
//     ExpectRepeatable(game, [&](TestGame& server) { server.Metagame().InventoryEngine->TryCraftItem(potion); });
//
// After an operation of several requests, skipped tells how many came after the one to repeat.
void ExpectRepeatable(const TestGame& game, const std::function<void(TestGame& server)>& operation, size_t skipped = 0);
