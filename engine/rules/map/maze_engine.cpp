/*
 * Finds the maze that is open by the clock, starts the player's run in it, checks whether a
 * dungeon may be entered and begins the run again for gems. ValidateOrStartMaze goes first: until
 * it returns true, the player's record may hold the run of an older maze or none. Changes that the
 * server is told of keep one order: StateBefore, then the change to the record, then SendChange
 * with both. The parties held here are a working copy of those in the record, so LoadParties has
 * to follow when a new run replaces the old one.
 */
#include "engine/rules/map/maze_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- which maze ---

bool MazeEngine::MazeUnlocked() const { return conf.globals->FeatureMazeEnabled && player.Level() >= conf.globals->MazeUnlockRank; }

MazeDataId MazeEngine::GetCurrentMazeId() const {
    int64_t now = clock.Time();
    // Both ends of the window count as open. Where two windows overlap, the first in the order of
    // conf.mazes wins.
    for (auto& [id, maze] : conf.mazes)
        if (maze.StartDateMs <= now && now <= maze.EndDateMs) return id;
    return MazeDataId();
}

const MazeData& MazeEngine::GetMazeData(const MazeDataId& maze) const {
    // Static because a reference to it is returned. Callers get a usable record for an unknown or
    // empty id too, so they cannot tell from the result that the id was not found.
    static const MazeData none;
    auto* data = conf.mazes.Find(maze);
    if (!data) data = conf.mazes.Find(MazeDataId("maze1"));
    return data ? *data : none;
}

QorNoise MazeEngine::CreateMazeNoise(const MazeData& maze, const DungeonData& dungeon) { return QorNoise(maze.RandomSeed)[dungeon.Id]; }

int32_t MazeEngine::SecondsUntilMazeEnd(const MazeDataId& maze) const { return SecondsBetween(clock.Time(), GetMazeData(maze).EndDateMs); }
int32_t MazeEngine::SecondsSinceMazeStart(const MazeDataId& maze) const {
    return SecondsBetween(GetMazeData(maze).StartDateMs, clock.Time());
}

bool MazeEngine::IsCurrentMazeValid() const {
    auto* run = player.GetCurrentMazeState();
    return run && run->MazeId == GetCurrentMazeId().StringValue();
}

// --- starting it ---

// When a maze opens, the starts of all clients are spread over a while.
bool MazeEngine::ValidateOrStartMaze() {
    int64_t now = clock.Time();
    auto refuse = [&](std::string_view notification) {
        Refuse(notification);
        return false;
    };
    if (now < mazeStartTime) return refuse("Maze.ProcessingStart");
    if (IsCurrentMazeValid()) return true;
    auto maze = GetCurrentMazeId();
    int32_t spread = conf.globals->MazeStartTimeLimit;
    // With a limit of 600 and a draw of 240, the first call in the first 600 seconds of a maze
    // sets mazeStartTime 240,000 ms ahead and refuses. Calls before that moment end at the check
    // of mazeStartTime above, and the first one after it gets past here because startingMaze is
    // set. Who comes later than the limit starts without a wait.
    if (!startingMaze && SecondsSinceMazeStart(maze) < spread) {
        startingMaze = true;
        mazeStartTime = now + game.Noise.Between(0, spread) * int64_t(1000);
        return refuse("Maze.ProcessingStart");
    }
    if (maze.IsEmpty()) return refuse("Maze.NoActiveMaze");

    auto before = player.StateBefore();
    player.SetNewMazeState(maze);
    LoadParties();
    SendChange(std::move(before), Pb::Messages::C2S_MazeStartNew{.Time = Now(), .MazeId = maze.StringValue()});
    // The next maze has to draw a delay of its own; if this stayed set, its start would skip the
    // spread.
    startingMaze = false;
    return true;
}

// Looks at the first party for other dungeons, not at that of the maze.
bool MazeEngine::CanEnterMazeDungeon() {
    int32_t seconds = SecondsUntilMazeEnd(GetCurrentMazeId());
    // With a limit of 300, a player is let in with 301 seconds left and refused with 300.
    if (seconds <= conf.globals->MazeEndBattleTimeLimit) {
        std::string left;
        Refuse("Maze.EndBattleTimeLimit", {Str::AppendFormatToTime(left, metagame, seconds, true, false, Str::TimeFormat::TwoSignificant)});
        return false;
    }
    auto& party = metagame.PartyEngine->Parties().at(0);
    // One reason is told, the first that applies, so the check for an empty party has to come
    // before the one for a missing leader.
    std::string_view refusal = party.Cost() > player.MaxPartySize() ? "Party.TooLarge.Battle"
                               : party.IsEmpty()                    ? "Party.Empty.Battle"
                               : party.Leader().IsEmpty()           ? "Party.NoLeader.Battle"
                                                                    : "";
    if (!refusal.empty()) Refuse(refusal);
    return refusal.empty();
}

// --- starting it again ---

bool MazeEngine::RestartAvailable() const {
    auto place = CurrentPlace();
    // There must be something to undo: progress past the first dungeon, or a dead hero.
    return IsCurrentMazeValid() && (place.SectionIndex > 0 || place.DungeonIndex > 0 || !player.GetMazeDeadHeroes().empty());
}

int32_t MazeEngine::GetResetPrice() const {
    auto* run = player.GetCurrentMazeState();
    // The restarts made so far choose the price, so it has to be read before RestartMazeState
    // changes the run.
    return AtOrLast(conf.globals->MazeResetPrices, run ? run->RestartCount : 0);
}

void MazeEngine::RestartMaze(std::function<void()> callback) {
    if (!RestartAvailable()) return;
    int32_t price = GetResetPrice();
    if (price > player.Gems()) {
        EngineLog.Warning("Not enough gems");
        // The shop gets a call of this same method to go on with, so availability, price and gems
        // are all checked anew then.
        return metagame.ShopEngine->AskForGems(price, [=, this] { RestartMaze(callback); });
    }
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::maze_restart);
        auto before = player.StateBefore();
        callbacks.Metrics().TrackActivity("maze_restart", "");
        // Leaving here sends nothing, and neither the callback nor the achievement below is
        // reached.
        if (price > 0 && !player.TryConsumeGems(price, {TrackingSource::maze, "restart"})) return;
        if (auto request = GetActiveReviveRequest()) request->Status = Pb::Game::MazeReviveRequest::RequestState::Claimed;
        player.RestartMazeState();
        BeginAfresh();
        SendChange(std::move(before), Pb::Messages::C2S_MazeRestart{.GuildId = metagame.GuildEngine->GetGuildId()});
        callback();
    }
    metagame.AchievementEngine->ProgressAllValid("ResetMaze", 1, TrackingSource::maze, "restart");
}

void MazeEngine::ResetMaze() {
    player.SetNewMazeState(GetCurrentMazeId());
    BeginAfresh();
}

// The empty list has to be saved before LoadParties runs, which would otherwise read the parties
// of the old run back from the record. Finding none, LoadParties puts in one empty party.
void MazeEngine::BeginAfresh() {
    parties.clear();
    currentPartyIndex = 0;
    SaveParties();
    LoadParties();
}

}
