#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

ENUM(ReinforcementContent, int32_t, Reinforcements, GuildReinforcements, PvP, Maze)

// The way into a battle. Its screen is the last one before: the party, a borrowed hero, the rival or the maze's boss, potions, and in.
// Whoever goes elsewhere has left it, and the borrowed hero stays behind.
class Reinforcements : public ClientBase {
public:
    explicit Reinforcements(MetaClient& client);
    ~Reinforcements() override;
    static void RegisterTypes(Platform::Types& types);

    void GoToReinforcements(const Engine::DungeonId& dungeon, Engine::ScreenType backScreen = Engine::ScreenType::Map);
    void Return();                                                          // from a change of the party, when that was on the way
    void Leave();
    Engine::DungeonId NextDungeon() const;                                  // on this way; for who is on none, on the story's
    void RefreshReinforcements();                                           // the list, when it is in view
    void RefreshEnergyCost();                                               // the price on the battle buttons, also that of the heroes page
    void AutoSelectReinforcement();                                         // the best hero who is free
    void EnterDungeon();                                                    // the next one
    bool IsOpen() const;
    void RefreshPlayer() override;
    void RefreshTimers() override;
private:
    struct Parts;
    struct Price;
    bool LacksGuild() const;                                                // whose members would help
    void ShowParty();
    void ShowMaze();
    void GoBack();
    Engine::ScreenType PlaceOfChoice() const;                               // the map, or a window over it or over the main menu
    void JoinGuild();
    const std::unique_ptr<Parts> parts;
    Engine::DungeonId dungeon;                                              // empty for who is on no way
    ReinforcementContent content = ReinforcementContent::Reinforcements;
    Engine::ScreenType backScreen = Engine::ScreenType::Map;
};

}
