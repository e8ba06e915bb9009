/*
 * Drives the game after the login: a fixed series of start steps, then a loop between the rules
 * outside dungeons and the dungeon runs. CurrentDungeonId in DungeonEngine is the switch that both
 * sides share: while it is empty the metagame routine runs, and once it is set and the client is
 * running, PlayDungeon takes over. The start steps that report a change to the server take the
 * player's state first, change it, and then call SendChange with both.
 */
#include "engine/game/game_flow.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/overrides.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "engine/rules/options/account_engine.h"
#include "protocol/messages.h"

#include <list>

namespace Qor::Engine {

std::shared_ptr<TutorialEvent> GameFlow::Tutorial(std::string_view slide) {
    auto event = std::make_shared<TutorialEvent>();
    event->TutorialId = TutorialSlideDataId(slide);
    return event;
}

// The order matters. UnlockByRank looks at the PvP party that LoadPlayerState has loaded, and
// ResumeTutorial settles the current dungeon before MainLoop reads it. Slides from
// UnlockByDungeons reach the client ahead of GameStartedEvent.
Routine GameFlow::GameRoutine() {
    StartProgression();
    co_await UnlockByDungeons();
    LoadPlayerState();
    StartGuildBoss();
    SendGameStarted();
    co_await AnnounceStart();
    co_await UnlockByRank();
    ResumeTutorial();
    ReportMazeSections();
    callbacks.GoogleAnalyticsTrack("mainloop");
    co_await UpdateTime();
    co_await MainLoop();
}

// --- start ---

void GameFlow::StartProgression() {
    // Must be taken before InitProgression and the donation reset, or the state passed as the old
    // one would already contain their changes.
    auto before = player.StateBefore();
    metagame.DungeonEngine->InitProgression();
    if (!metagame.GuildEngine->IsGuildMember()) player.SetGuildDonationCount(0);
    InitializeTickers();
    SendChange(std::move(before), Pb::Messages::C2S_InitProgression{.Time = Now()});
}

// Being open is enough, the dungeon need not be finished. An unknown id counts as not reached.
bool GameFlow::GuildBossReached() const {
    auto* found = metagame.DungeonEngine->TryGetDungeon(Milestones::GuildBoss);
    return found && found->State != DungeonState::Locked;
}

// The next feature that a finished dungeon opens. Absent when there is none; empty for one that has nothing to tell.
std::optional<std::string_view> GameFlow::UnlockByDungeon() {
    auto& dungeons = *metagame.DungeonEngine;
    if (!player.PortalEventsUnlocked() && dungeons.HasFinished(Milestones::PortalEvents)) {
        metagame.EventEngine->UnlockPortalEvents();
        return "PortalEvents1";
    }
    if (!player.TinkererUnlocked() && dungeons.HasFinished(Milestones::Tinkerer)) {
        metagame.AccountEngine->UnlockTinkerer();
        return "Tinkerer";
    }
    if (!player.RuneModificationUnlocked() && dungeons.HasFinished(Milestones::RuneModification)) {
        metagame.AccountEngine->UnlockRuneModification();
        return "";
    }
    return std::nullopt;
}

// Asks again until there is no answer, so each unlock must set the flag that its branch tests, or
// the loop would never end. With all three dungeons finished and nothing unlocked yet, it yields
// PortalEvents1, then Tinkerer, then passes the empty slide in silence and stops.
Routine GameFlow::UnlockByDungeons() {
    while (auto slide = UnlockByDungeon())
        if (!slide->empty()) co_yield Tutorial(*slide);
}

void GameFlow::LoadPlayerState() {
    metagame.PartyEngine->LoadParties();
    metagame.PvPEngine->LoadPvpParty();
    metagame.MazeEngine->LoadParties();
    // Works on the party that LoadPvpParty has just loaded, so it has to stay below that call.
    metagame.PvPEngine->PvpParty().RefreshLeaderSkill();
    metagame.FriendEngine->GenerateDummyFriends();
    metagame.EventEngine->RefreshEventDungeonLocks();
    metagame.MazeShopEngine->InitState();
}

void GameFlow::StartGuildBoss() {
    auto active = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    if (!active.IsEmpty()) {
        // Only an event other than the one the player already has is started anew; a later login
        // during the same event just loads its info.
        if (active != player.ActiveGuildBossEventId()) metagame.GuildBossEngine->StartNewGuildBossEvent(active);
        metagame.GuildBossEngine->LoadGuildBossInfo(active);
        prevGuildBossEventId = active;
    }
    // Outside the check above, so the boss is unlocked even when no event is active.
    if (GuildBossReached()) metagame.GuildBossEngine->UnlockGuildBoss();
}

void GameFlow::SendGameStarted() {
    auto before = player.StateBefore();
    player.IncrementRunningDungeonId();
    bool metricsReady = callbacks.Metrics().InitState() == MetricsInitState::Initialized;
    SendChange(std::move(before), Pb::Messages::C2S_GameStarted{.OrvInitialized = metricsReady});
}

Routine GameFlow::AnnounceStart() {
    auto started = std::make_shared<GameStartedEvent>();
    started->TutorialStage = player.GetTutorialStage();
    started->PlayerId = player.Id();
    started->PlayerName = player.Name();
    co_yield started;

    if (!player.RuneCraftingStates().empty()) {
        auto tuning = std::make_shared<RuneTuningInProgressEvent>();
        // Runes that are no longer in the collection are left out. The event is sent even if that
        // leaves its list empty.
        for (auto& state : player.RuneCraftingStates())
            if (RuneId rune(state->RuneId.Get()); player.GetCollectedRune(rune)) tuning->RuneIds.push_back(rune);
        co_yield tuning;
    }

    auto& dailyRewards = *metagame.DailyRewardEngine;
    // One reason is enough. With a month id set, the tutorial finished and no override, 0 days
    // since the last claim yields nothing and 1 day yields the event.
    if (player.DailyRewardMonthId().IsEmpty() || dailyRewards.DaysSinceLastDailyRewardClaimed() > 0 ||
        ConfigurationOverride::Instance().IncrementCurrentDay || player.GetTutorialStage() != TutorialStage::Finished)
        co_yield std::make_shared<DailyRewardAvailableEvent>();
    prevDay = dailyRewards.CurrentDay();
}

Routine GameFlow::UnlockByRank() {
    auto& pvp = *metagame.PvPEngine;
    // An empty PvP party leads through the unlock again, even for a player who has it already. The
    // rank itself suffices: with an unlock rank of 10, level 10 passes.
    if (pvp.PvPEnabled() && (!pvp.PvPUnlocked() || pvp.PvpParty().IsEmpty()) && player.Level() >= pvp.PvPUnlockRank()) {
        auto before = player.StateBefore();
        pvp.UnlockPvP();
        SendChange(std::move(before), Pb::Messages::C2S_PvPUnlock());
        co_yield Tutorial("PvP1");
    }
    if (!player.SuperiorHeroesUnlocked() && player.Level() >= metagame.CraftEngine->SuperiorHeroesUnlockRank()) {
        auto before = player.StateBefore();
        player.UnlockSuperiorHeroes();
        SendChange(std::move(before), Pb::Messages::C2S_SuperiorHeroesUnlock());
    }
}

void GameFlow::ResumeTutorial() {
    auto& dungeons = *metagame.DungeonEngine;
    auto& tutorial = conf.tutorialGlobals->TutorialDungeonIds;
    auto stage = player.GetTutorialStage();
    // TutorialDungeon sends the player straight back into the first tutorial dungeon.
    // SecondDungeon leaves the current dungeon as it is, and the other stages clear it.
    if (stage == TutorialStage::TutorialDungeon) dungeons.CurrentDungeonId = tutorial.at(0);
    else if (stage != TutorialStage::SecondDungeon) dungeons.CurrentDungeonId = DungeonId();
    bool hasWon = stage == TutorialStage::PlayerCreation || stage == TutorialStage::SecondDungeon;     // maybe killed before that was told
    // Opens what follows the last tutorial dungeon: with A and B in the list and C next after B,
    // that is C. The check for an empty list guards back().
    if (hasWon && !tutorial.empty()) OpenIfLocked(conf.dungeons.At(tutorial.back()).NextDungeonId);
}

void GameFlow::ReportMazeSections() {
    auto& maze = *metagame.MazeEngine;
    if (!maze.IsCurrentMazeValid()) return;
    // The index serves as the count of finished sections: 3 reports sections 1, 2 and 3, and 0
    // reports nothing. This happens at every start, so Progress hears of the same sections again.
    int32_t completed = maze.GetCurrentSectionIndex(maze.GetCurrentMazeId());
    for (int32_t section = 1; section <= completed; section++)
        metagame.AchievementEngine->Progress(AchievementDataId(Format("CompleteMazeSection{0}", section)), 1, TrackingSource::maze,
                                             "maze_section_complete");
}

// --- actions and dungeons ---

Routine GameFlow::MainLoop() {
    // A reference, so the loop sees at once when the rules choose another dungeon.
    auto& current = metagame.DungeonEngine->CurrentDungeonId;
    for (;;) {
        while (current.IsEmpty() || !callbacks.IsRunning()) {
            co_await RunNested(metagame.MetagameRoutine());
            // Gives the step back to the client. Without it, a metagame routine that ends at once
            // could keep this loop turning while the client waits to be polled.
            if (!current.IsEmpty() && !callbacks.IsRunning()) co_yield Nothing;        // the client is still on its way
        }
        if (conf.dungeons.Contains(current)) co_await PlayDungeon();
        else {
            EngineLog.Warning("Invalid dungeon id {0}!", current);
            // Cleared so that the loop returns to the metagame instead of meeting the same bad id
            // again.
            current = DungeonId();
        }
        co_await UpdateTime();
    }
}

// Keeps its own stack of routines. A routine that yields another one is paused until that child
// has ended: if A yields B, B is stepped until it finishes and is popped, and then A goes on.
// Events pass through to the caller, and other values become Nothing.
Routine GameFlow::RunNested(Routine outermost) {
    // The outermost routine counts too, so the stack may hold 21 and the next child throws.
    constexpr size_t maxDepth = 21;
    std::list<Routine> nested;                                              // the newest first
    nested.push_front(std::move(outermost));
    while (!nested.empty()) {
        if (!nested.front().Step()) {
            nested.pop_front();
            continue;
        }
        Yielded value = nested.front().Take();
        // An empty Routine is not pushed; it falls through and is yielded as Nothing.
        if (auto* child = std::get_if<Routine>(&value); child && *child) {
            if (nested.size() >= maxDepth) throw std::runtime_error("recursion wtf srsly");
            nested.push_front(std::move(*child));
        } else if (std::holds_alternative<std::shared_ptr<GameEvent>>(value)) co_yield std::move(value);
        else co_yield Nothing;
        co_await UpdateTime();
    }
}

Routine GameFlow::PlayDungeon() {
    bool restart = false;
    auto run = EnterDungeonRoutine();
    while (run.Step()) {
        Yielded value = run.Take();
        // Read before the event is moved out below. Should several such events come, the last one
        // decides about the restart.
        if (auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value))
            if (auto* finished = dynamic_cast<BaseDungeonFinishedEvent*>(event->get()))
                inBattle = restart = finished->Restart;                         // what the player does now may begin the next one
        co_yield std::move(value);
        // Lets the metagame rules run between two steps of the dungeon, but not while a response
        // is awaited. The run does not move on until they return.
        if (inBattle && !waitingForResponse) co_await RunNested(metagame.MetagameRoutine());
    }
    // Leaves CurrentDungeonId set and inBattle true, so MainLoop finds the same dungeon and enters
    // it again. Without a restart both are reset below, and the metagame takes over.
    if (restart) {
        EngineLog.Debug("Restarting dungeon...");
        co_return;
    }
    inBattle = false;
    metagame.DungeonEngine->CurrentDungeonId = DungeonId();
}

}
