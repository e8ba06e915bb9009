#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <functional>

namespace Qor::Client {

// The player's runes in the workshop: one in full, or several to be taken apart.
class RuneInventory : public ClientBase {
public:
    RuneInventory(MetaClient& client, std::function<void(const Engine::RuneId&)> tune);
    ~RuneInventory() override;

    void Open();
    void Close();
    void CloseCard();
    void RefreshPlayer() override;
private:
    struct Parts;
    void TouchRune(RuneElement& rune);
    void OpenCard(const Engine::RuneId& rune);
    void RefreshCard();
    void ShowDrops(const Engine::Rune& rune);
    void FollowRune();

    const std::unique_ptr<Parts> parts;
    const std::function<void(const Engine::RuneId&)> tune;                  // for those that still wait for it
    Engine::RuneId shown;                                                   // on the card
};

}
