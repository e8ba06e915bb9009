/*
 * Builds the map of areas and dungeons from the configuration and tracks how far the player has
 * come in it. Init creates the entries with default states and links them into areas by
 * difficulty; InitProgression must follow, since it replaces those defaults with what the player
 * has saved, writes everything back and opens further difficulties. Areas keep no state of their
 * own but point to the dungeons, so a change by SetDungeonState shows at once in area states,
 * stars, counts and the current position. It reaches the player object when
 * WriteDungeonProgression runs.
 */
#include "engine/rules/map/dungeon_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/party_engine.h"

#include <algorithm>

namespace Qor::Engine {

using enum DungeonDifficulty;

static bool IsLocked(const Dungeon* dungeon) { return dungeon->State == DungeonState::Locked; }
static bool IsFinished(const Dungeon* dungeon) { return dungeon->IsFinished(); }

DungeonState Area::GetAreaState(DungeonDifficulty difficulty) const {
    // The locked test comes first because all_of holds for an empty list: an area with no dungeons
    // of this difficulty reads as Locked, not Completed. A list of Completed, Open, Locked gives
    // Open.
    auto& own = Dungeons.at(size_t(difficulty));
    if (std::ranges::all_of(own, IsLocked)) return DungeonState::Locked;
    return std::ranges::all_of(own, Engine::IsFinished) ? DungeonState::Completed : DungeonState::Open;
}

int32_t Area::GetStarCount() const {
    // Without the test for empty, a difficulty that has no dungeons would earn a star.
    return int32_t(std::ranges::count_if(Dungeons, [](auto& own) { return !own.empty() && std::ranges::all_of(own, Engine::IsFinished); }));
}

DungeonEngine::~DungeonEngine() = default;

// Tutorial dungeons start out Open, all others Locked. Dungeons() relies on this answer to tell
// the two kinds apart.
DungeonState DungeonEngine::DefaultState(const DungeonId& dungeon) const {
    bool tutorial = std::ranges::find(conf.tutorialGlobals->TutorialDungeonIds, dungeon) != conf.tutorialGlobals->TutorialDungeonIds.end();
    return tutorial ? DungeonState::Open : DungeonState::Locked;
}

void DungeonEngine::Init() {
    // All dungeons are added before the areas, which look them up here and keep pointers to these
    // entries. Data points into the configuration, which therefore has to outlive the engine's use
    // of it.
    for (auto& [id, data] : conf.dungeons) dungeons.Add(id, Dungeon{.Id = id, .Data = &data, .State = DefaultState(id)});
    for (auto& [id, data] : conf.areas) {
        auto& area = areas.Add(id, Area{.Id = id, .Data = &data});
        auto assign = [&](DungeonDifficulty difficulty, const std::vector<DungeonId>& list) {
            for (auto& dungeonId : list) {
                auto* dungeon = dungeons.Find(dungeonId);
                if (!dungeon) {
                    EngineLog.Error("Area {0} has no dungeon '{1}'!", id, dungeonId);
                    continue;
                }
                // A dungeon listed more than once stands in each of those lists, but its AreaId
                // and Difficulty are those of the last listing.
                dungeon->AreaId = id;
                dungeon->Difficulty = difficulty;
                area.Dungeons[size_t(difficulty)].push_back(dungeon);
            }
        };
        assign(Normal, data.DungeonIds);
        assign(Nightmare, data.NightmareDungeonIds);
        assign(Hell, data.HellDungeonIds);
    }
}

// --- dungeons and areas ---

const DungeonData* DungeonEngine::CurrentDungeon() const {
    if (!CurrentDungeonId.IsEmpty()) return conf.dungeons.Find(CurrentDungeonId);
    EngineLog.Warning("Current dungeon is null");
    return nullptr;
}

const Dungeon* DungeonEngine::TryGetDungeon(const DungeonId& dungeon) const { return dungeons.Find(dungeon); }

const Dungeon* DungeonEngine::GetDungeon(const DungeonId& dungeon) const {
    auto* found = TryGetDungeon(dungeon);
    if (!found) EngineLog.Error("Couldn't find dungeon '{0}'!", dungeon);
    return found;
}

bool DungeonEngine::HasFinished(const DungeonId& dungeon) const {
    // Uses the lookup that logs nothing, so asking about an unknown id is no error here.
    auto* found = TryGetDungeon(dungeon);
    return found && found->IsFinished();
}

EntryPrice DungeonEngine::PriceOf(const DungeonData& dungeon) const {
    // Config events can change the energy cost of ordinary dungeons, but not of PvP or guild boss
    // ones. A guild boss costs extra when a friend's hero is in the party.
    auto kind = dungeon.PartyKind();
    if (kind == PartyType::PvP) return {dungeon.EnergyCost};
    if (kind != PartyType::GuildBoss) return {metagame.ConfigEventEngine->GetDungeonEnergyCost(dungeon.EnergyCost)};
    return {dungeon.EnergyCost, metagame.PartyEngine->PartyFriendHero.IsEmpty() ? 0 : GuildBossEngine::GuildBossReinforcementCost};
}

const Area* DungeonEngine::GetArea(const AreaDataId& area) const { return areas.Find(area); }

std::vector<DungeonId> DungeonEngine::Dungeons() const {
    std::vector<DungeonId> ids;
    // Asks for the default state, not the present one, so dungeons that have been unlocked since
    // stay in the list.
    for (auto& [id, dungeon] : dungeons)
        if (DefaultState(id) == DungeonState::Locked) ids.push_back(id);
    return ids;
}

int32_t DungeonEngine::CountDungeonsCompleted(DungeonDifficulty difficulty) const {
    int64_t count = 0;
    for (auto& [id, area] : areas) count += std::ranges::count_if(area.Dungeons.at(size_t(difficulty)), Engine::IsFinished);
    return int32_t(count);
}

int32_t DungeonEngine::CountAreasCompleted(DungeonDifficulty difficulty) const {
    return int32_t(
        std::ranges::count_if(areas, [&](auto& area) { return area.second.GetAreaState(difficulty) == DungeonState::Completed; }));
}

// In each area only up to the first dungeon that was not won without continues.
int32_t DungeonEngine::GetCompletedDungeonsCount() const {
    int64_t count = 0;
    for (auto& [id, area] : areas) {
        auto& own = area.Dungeons[size_t(Normal)];
        // The distance to the first other state is the count: Completed, CompletedWGems, Completed
        // adds 1, although IsFinished holds for all three.
        count += std::ranges::find_if(own, [](auto* dungeon) { return dungeon->State != DungeonState::Completed; }) - own.begin();
    }
    return int32_t(count);
}

AreaDataId DungeonEngine::GetCurrentAreaId() const { return GetCurrentAreaId(conf.globals->InitialWorldId); }

// The last one before those that are still locked.
AreaDataId DungeonEngine::GetCurrentAreaId(const WorldDataId& world) const {
    AreaDataId furthest;
    // Locked areas ahead of the first unlocked one are passed over; after it the first locked one
    // ends the search. Locked, Open, Open, Locked, Open gives the third. If all are locked the id
    // stays empty.
    for (auto& id : conf.worlds.At(world).AreaIds) {
        auto* area = GetArea(id);
        if (!area) continue;                                                // only announced: the way leads past it
        if (area->GetAreaState() != DungeonState::Locked) furthest = id;
        else if (!furthest.IsEmpty()) break;
    }
    return furthest;
}

DungeonId DungeonEngine::GetCurrentDungeonId() const { return GetCurrentDungeonId(GetCurrentAreaId()); }

DungeonId DungeonEngine::GetCurrentDungeonId(const AreaDataId& area) const {
    auto* found = GetArea(area);
    if (!found) return DungeonId();
    auto& own = found->Dungeons[size_t(Normal)];
    // Searched from the end, so gaps do not matter and finished dungeons count too: Completed,
    // Open, Locked gives the second, and an area that is wholly finished gives its last.
    auto furthest = std::find_if_not(own.rbegin(), own.rend(), IsLocked);
    return furthest == own.rend() ? DungeonId() : (*furthest)->Id;
}

// --- progression ---

void DungeonEngine::SetDungeonState(const DungeonId& dungeon, DungeonState state) {
    EngineLog.Debug("SetDungeonState: {0}, {1}", dungeon, state);
    dungeons.At(dungeon).State = state;
}

void DungeonEngine::SetInAccessible(const DungeonId& dungeon, bool inAccessible) { dungeons.At(dungeon).InAccessible = inAccessible; }

void DungeonEngine::ReadDungeonProgression(Dungeon& dungeon) const {
    // Without a saved entry the dungeon falls back to its default state and is not marked
    // InAccessible.
    auto saved = player.TryGetDungeonProgression(dungeon.Id);
    dungeon.State = saved ? saved->State : DefaultState(dungeon.Id);
    dungeon.InAccessible = saved && saved->InAccessible;
}

void DungeonEngine::WriteDungeonProgression() {
    for (auto& [id, dungeon] : dungeons) player.SetDungeonProgression(id, dungeon.State, dungeon.InAccessible);
}

void DungeonEngine::RememberState(const Dungeon& dungeon) const {
    // The key is the id followed by "State", as in "dung3State", and the value is the state's
    // name.
    callbacks.PreferencesSetString(Format("{0}State", dungeon.Id), std::string(NameOf(dungeon.State)));
}

void DungeonEngine::FinishTutorialDungeon(const DungeonId& id) {
    auto* dungeon = GetDungeon(id);
    if (!dungeon) return;
    SetDungeonState(id, DungeonState::Completed);
    if (auto* next = dungeons.Find(dungeon->Data->NextDungeonId)) {
        // During InitProgression the entries still hold their defaults, so the saved state is read
        // first. Otherwise a next dungeon that is already finished would look locked and be
        // remembered as Open.
        ReadDungeonProgression(*next);
        if (IsLocked(next)) {
            SetDungeonState(next->Id, DungeonState::Open);
            RememberState(*next);
        }
    }
    RememberState(*dungeon);
}

void DungeonEngine::OpenFirst(const Area& area, DungeonDifficulty difficulty) {
    auto& own = area.Dungeons[size_t(difficulty)];
    // Only a locked dungeon is raised to Open; one that is open or finished keeps its state, so
    // repeated calls do no harm to progress.
    if (!own.empty() && IsLocked(own.front())) SetDungeonState(own.front()->Id, DungeonState::Open);
}

void DungeonEngine::InitProgression() {
    for (auto& id : conf.tutorialGlobals->TutorialDungeonIds) FinishTutorialDungeon(id); // the device alone remembers it
    auto logLock = [&](std::string_view line) { // the log follows one event's dungeon through the login
        if (auto* dungeon = TryGetDungeon(DungeonId("event_evo_fire02"))) EngineLog.Debug(line, dungeon->InAccessible);
    };
    logLock("Dungeon: {0}");
    // Replaces what FinishTutorialDungeon has just set in memory with the saved or default states.
    // It has to come before WriteDungeonProgression, which would otherwise overwrite the player's
    // progress with those values.
    for (auto& [id, dungeon] : dungeons) ReadDungeonProgression(dungeon);
    WriteDungeonProgression();
    logLock("Dungeon2: {0}");
    for (auto& [id, area] : areas) {
        // Finishing one difficulty opens the first dungeon of the next. These openings follow the
        // write above, so they stay in memory until the next write, and each run derives them
        // again from the finished dungeons.
        if (area.GetAreaState() == DungeonState::Completed) OpenFirst(area, Nightmare);
        if (area.GetAreaState(Nightmare) == DungeonState::Completed) OpenFirst(area, Hell);
        ProgressCompletedArea(area);
    }
}

void DungeonEngine::ProgressCompletedArea(const Area& area) {
    // Indexed by difficulty, so the order has to match the enum. InitProgression also comes here
    // for areas finished long ago, so the same achievement can be reported with 1 more than once.
    constexpr std::string_view achievements[] = {"Complete{0}", "CompleteNightmare{0}", "CompleteHell{0}"};
    for (auto difficulty : {Normal, Nightmare, Hell})
        if (area.GetAreaState(difficulty) == DungeonState::Completed)
            metagame.AchievementEngine->Progress(AchievementDataId(Format(achievements[size_t(difficulty)], area.Id)), 1,
                                                 TrackingSource::quest, "area_completed");
}

}
