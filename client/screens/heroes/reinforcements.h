#pragma once

#include "client/screens/client_base.h"
#include "client/shell/main_menu_page.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

ENUM(ReinforcementContent, int32_t, Reinforcements, GuildReinforcements, PvP, Maze)

// The last screen before a battle: the party, a borrowed hero, the rival or the maze's boss, potions, and in.
class Reinforcements : public ClientBase {
public:
    explicit Reinforcements(MetaClient& client);
    ~Reinforcements() override;
    static void RegisterTypes(Platform::Types& types);

    void GoToReinforcements(Engine::ScreenType backScreen, ReinforcementContent content, int32_t backScreenTab);         // for the selected dungeon
    void RefreshReinforcements();                                           // the list, when it is in view
    void RefreshEnergyCost();                                               // the price on the battle buttons, also that of the heroes page
    void AutoSelectReinforcement(bool mustBeFree = false);                  // the best friend's hero, when none is borrowed
    void EnterDungeon();                                                    // the selected one
    bool IsOpen() const;
    void RefreshPlayer() override;
private:
    struct Parts;
    struct Price;
    void ShowParty();
    void ShowMaze();
    void GoBack();
    void JoinGuild();
    const std::unique_ptr<Parts> parts;
    ReinforcementContent content = ReinforcementContent::Reinforcements;
    Engine::ScreenType backScreen = Engine::ScreenType::Map;
    int32_t backTab = MainMenuPage::Main;
};

}
