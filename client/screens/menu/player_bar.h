#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// Level, energy, gold and gems above the screens.
class PlayerBar : public ClientBase {
public:
    explicit PlayerBar(MetaClient& client);
    ~PlayerBar() override;

    void LootTicketsSetActive(bool shown);                                  // the counter that only the map shows
    void RefreshPlayer() override;
    void RefreshTimers() override;
private:
    struct Parts;
    Engine::PartyType FightHere() const;
    const std::unique_ptr<Parts> parts;
};

}
