#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

ENUM(ReinforcementContent, int32_t, Reinforcements, GuildReinforcements, PvP, Maze)

// The choice of a borrowed hero before a battle.
class Reinforcements : public ClientBase {
public:
    explicit Reinforcements(MetaClient& meta);
    ~Reinforcements() override;
    static void RegisterTypes(Platform::Types& types);

    // for the selected dungeon
    void GoToReinforcements(Engine::ScreenType backScreen, ReinforcementContent content, int32_t backScreenTab);
    void RefreshReinforcements();                                           // the list, when it is in view
    void RefreshEnergyCost();                                               // the price on the battle button
    bool IsOpen() const;                                                    // it was shown last
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
