#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

ENUM(ReinforcementContent, int32_t, Reinforcements, GuildReinforcements, PvP, Maze)

// The last screen before a battle: the party, a borrowed hero, potions, and in.
class Reinforcements : public ClientBase {
public:
    explicit Reinforcements(MetaClient& meta);
    ~Reinforcements() override;
    static void RegisterTypes(Platform::Types& types);

    void GoToReinforcements(Engine::ScreenType backScreen, ReinforcementContent content, int32_t backScreenTab);         // for the selected dungeon
    void RefreshReinforcements();                                           // the list, when it is in view
    void RefreshEnergyCost();                                               // the price on the battle button
    bool IsOpen() const;
    void RefreshPlayer() override { RefreshEnergyCost(); }
private:
    struct Row;
    struct Parts;
    void Fill();
    void Show(const Engine::FriendId& id, Row& row);
    void ShowSkills(const Engine::FriendId& id, const Engine::HeroId& hero, Row& row);
    void Choose(const Engine::FriendId& id);
    void ChooseDefault();
    void ShowParty();
    void GoBack();
    void Fight();
    const std::unique_ptr<Parts> parts;
    ReinforcementContent content = ReinforcementContent::Reinforcements;
    Engine::ScreenType backScreen = Engine::ScreenType::Map;
    int32_t backTab = 2;
};

}
