/*
 * Lists the ways into a battle as a table of names and functions, so that a test can loop over
 * them and treat them alike. Each function does what its mode needs beforehand, such as unlocking,
 * choosing a party or an opponent, and then ends in TryEnterDungeon, whose result it returns.
 */
#pragma once

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"

// A way of a champion into a battle, from the main menu.
struct BattleKind {
    // A plain function pointer rather than std::function, which lets the table below be constexpr.
    const char* Name;
    bool (*Enter)(Qor::Engine::QorGame& game);
};

namespace BattleKinds {

inline bool EnterStory(Qor::Engine::QorGame& game) { return game.TryEnterDungeon(Qor::Engine::DungeonId("dung1")); }
inline bool EnterTitan(Qor::Engine::QorGame& game) { return game.TryEnterDungeon(Qor::Engine::DungeonId("titan")); }

// Needs at least one active event, as front() of an empty list is undefined. The portal below
// needs an active portal event likewise.
inline bool EnterEvent(Qor::Engine::QorGame& game) {
    auto event = game.Metagame().EventEngine->GetActiveEvents().front();
    return game.TryEnterDungeon(game.Configs().events.At(event).DungeonIds.front());
}
inline bool EnterPortal(Qor::Engine::QorGame& game) {
    auto& events = *game.Metagame().EventEngine;
    auto portal = events.GetActivePortalKeyEvents().front();
    // Unlocks only what is still locked, so the same portal can be entered repeatedly.
    if (!events.IsPortalEventUnlocked(portal)) events.TryUnlockPortalEvent(portal, [] {}, true);
    return game.TryEnterDungeon(game.Configs().portalEvents.At(portal).DungeonIds.front());
}
inline bool EnterMaze(Qor::Engine::QorGame& game) {
    auto& maze = *game.Metagame().MazeEngine;
    if (!maze.ValidateOrStartMaze()) return false;
    // The maze has a party of its own. An empty one is filled with the heroes of the normal party;
    // one already chosen stays as it is.
    if (maze.CurrentParty().IsEmpty())
        maze.SetPartyInternal(0, game.Metagame().PartyEngine->GetCurrentParty(Qor::Engine::PartyType::Normal).Heroes(), true);
    return game.TryEnterDungeon(maze.CurrentMazeDungeonId());
}
inline bool EnterArena(Qor::Engine::QorGame& game) {
    // The opponent is picked before the arena is entered; here it is the one at index 0.
    game.Metagame().PvPEngine->TrySelectPvPOpponent(0);
    return game.TryEnterDungeon(Qor::Engine::DungeonId("arena01"));
}

inline constexpr BattleKind All[]{{"Story", EnterStory}, {"Event", EnterEvent}, {"Portal", EnterPortal},
                                  {"Maze", EnterMaze}, {"Arena", EnterArena}, {"Titan", EnterTitan}};

}
