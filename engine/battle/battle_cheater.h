#pragma once

#include "engine/foundation/enums.h"
#include "engine/fwd.h"

#include <stdexcept>

namespace Qor::Engine {

// Cheats for the developer options, each in the room of that index. None is implemented; the moves CheatBlackjackAction,
// CheatWinRoomAction and CheatAceAction do what they are for.
class BattleCheater {
public:
    BattleCheater(QorGame&, BattleEngine&) {}
    [[noreturn]] void Blackjack(int32_t) { Refuse(); }
    [[noreturn]] void WinRoom(int32_t) { Refuse(); }
    [[noreturn]] void Ace(int32_t, Elements) { Refuse(); }
private:
    [[noreturn]] static void Refuse() { throw std::logic_error("The method or operation is not implemented."); }
};

}
