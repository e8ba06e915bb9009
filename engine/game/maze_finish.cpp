/*
 * Settles a finished run in the maze or against a guild boss: gives the rewards, updates the
 * player's state and reports the outcome to the server. Both routines first note rank, PvP access
 * and the player's state, then apply the changes, send them together with the earlier state, and
 * finally let UnlockNewFeatures compare old and new. Maze rewards are drawn from noise that
 * depends on player, maze, section and dungeon, so they must be drawn before the dungeon index
 * moves on. The guild boss keeps its remaining health after a lost fight and starts hiding after a
 * won one, unless an event forbids it.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/reward_data.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// How runs in the maze and against a guild boss end.

Routine GameFlow::MazeDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<MazeDungeonFinishedEvent> finished) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished, finished->BattleId);
    auto& maze = *metagame.MazeEngine;
    // These three must be read before any change, since rewards can raise the rank and SendChange
    // needs the state from before.
    int32_t previousRank = player.Level();
    bool wasPvPUnlocked = metagame.PvPEngine->PvPUnlocked();
    auto before = player.StateBefore();
    // The run counts for nothing then: its rewards are replaced by empty ones under the same
    // dungeon name, and neither parties nor progress of the new maze are touched.
    if (finished->MazeId != maze.GetCurrentMazeId()) {                      // another maze has begun meanwhile
        finished->DungeonRewards = std::make_shared<DungeonRewards>(finished->DungeonRewards->DungeonName);
        finished->SectionRewards = nullptr;
        Tell("Maze.Dungeon.MazeEnded");
        SendChange(std::move(before), Pb::Messages::C2S_MazeDungeonEnd{.Time = Now(), .MazeId = finished->MazeId.StringValue()});
        co_return;
    }

    auto section = maze.GetDungeonSectionId(finished->MazeId, dungeon);
    player.IncrementRunningDungeonId();
    // A reference into the list of parties: BuryMazeParty erases the element, so it must not be
    // used after that call. An index outside the list throws.
    auto& party = maze.Parties().at(size_t(finished->PartyIndex));
    // Adds what the three requests have in common. It moves the earlier state away, so it can be
    // called once per run; each branch does so as its last step, when all its changes are made.
    auto report = [&]<class Request>(Request request) {
        request.MazeId = finished->MazeId.StringValue();
        request.SectionId = section.StringValue();
        request.Time = Now();
        SendChange(std::move(before), std::move(request));
    };
    if (finished->Won) {
        // Has to come before IncrementSectionCurrentDungeonIndex, because it reads the index of
        // the dungeon just won.
        GiveMazeRewards(*finished, section);
        // The index counts from 0: winning the dungeon with global index 4 makes 5 completed. The
        // maximum below keeps the record when a restarted maze is still behind it.
        int32_t completed = maze.GetCurrentGlobalDungeonIndex() + 1;
        party.Health = finished->PartyHealth;
        maze.SanitizeParties();
        maze.SaveParties();
        maze.IncrementSectionCurrentDungeonIndex(section);
        player.SetMazeMaxDungeonsCompleted(std::max(player.MazeMaxDungeonsCompleted(), completed));
        // The bosses of this dungeon are beaten, so the next one in the section begins without
        // stored states.
        player.SetMazeBossStates(section, {});
        report(Pb::Messages::C2S_MazeDungeonWin{.PartyHealth = finished->PartyHealth});
    } else if (finished->GiveUp || finished->Restart) {
        party.Health = finished->PartyHealth;
        // Who leaves keeps the party with the health it has left; only a party below 1 is lost, as
        // in a defeat.
        if (finished->PartyHealth < 1) BuryMazeParty(finished->PartyIndex);
        maze.SanitizeParties();
        maze.SaveParties();
        report(Pb::Messages::C2S_MazeDungeonQuit());
    } else {
        // Asks the battle engine for its current room, so the battle must still exist when this
        // routine runs.
        bool metBosses = game.BattleEngine()->Room()->FinalRoom;            // else they are as they were
        auto bosses = metBosses ? finished->BossStates : player.GetMazeBossStates(section);
        player.SetMazeBossStates(section, bosses);
        BuryMazeParty(finished->PartyIndex);
        maze.SanitizeParties();
        maze.SaveParties();
        report(Pb::Messages::C2S_MazeDungeonLoss{.BossStates = std::move(bosses)});
    }
    // Burying may have removed the last party.
    if (maze.Parties().empty()) maze.SetEmptyParty();
    UnlockNewFeatures(wasPvPUnlocked, previousRank);
    co_yield Nothing;
}

// The heroes are marked as dead first, as the erasing takes their party away. Parties behind it
// move down by one, so indices kept from before no longer fit.
void GameFlow::BuryMazeParty(int32_t index) {
    auto& parties = metagame.MazeEngine->Parties();
    player.SetMazeHeroesDead(parties.at(size_t(index)).Heroes());
    parties.erase(parties.begin() + index);
}

// Both ends of a configured range may be drawn.
static int32_t Draw(const QorNoise& noise, const std::vector<int32_t>& range) { return noise.Between(range.at(0), range.at(1) + 1); }

void GameFlow::GiveMazeRewards(MazeDungeonFinishedEvent& finished, const SectionDataId& section) {
    auto& maze = *metagame.MazeEngine;
    auto& data = maze.GetMazeData(finished.MazeId);
    int32_t sectionIndex = maze.GetCurrentSectionIndex(finished.MazeId);
    int32_t dungeonIndex = maze.SectionCurrentDungeonIndex(section), globalIndex = maze.GetCurrentGlobalDungeonIndex();
    auto& tier = conf.mazeRewards.At(data.RewardTiers.at(size_t(sectionIndex)));
    // In a section of 10 dungeons, index 9 is the last one. The bool counts as 0 or 1 in the
    // tracking below: finishing section index 2 reports 3, any earlier dungeon in it 2.
    bool sectionDone = dungeonIndex >= int32_t(conf.sections.At(section).DungeonIds.size()) - 1;
    callbacks.Metrics().TrackProgressionMaze(TrackingSource::maze, "maze_level_complete", finished.MazeId,
                                             {1, dungeonIndex + 1, sectionDone, sectionIndex + sectionDone});

    // Each start of the maze gives other rewards for its dungeons, but the same for its sections.
    auto dungeonNoise = metagame.NewPlayerNoise()["maze_rewards"][finished.MazeId][sectionIndex][dungeonIndex];
    // The names and numbers in the brackets select the draw, and the server repeats it. Another
    // key or another order of keys would give rewards that differ from the server's.
    auto noise = dungeonNoise[player.GetCurrentMazeState()->RestartCount];
    auto& rewards = *finished.DungeonRewards;
    rewards.MazePoints += Draw(noise["maze_points"], tier.MazePoints);
    int32_t pieces = Draw(noise["piece_amount"], tier.RandomPieceAmount);
    if (noise["universal"].WithPercentage(tier.UniversalPieceChance)) rewards.AddUniversalHeroPieces(tier.RandomPieceStars, pieces);
    else rewards.AddRandomHeroPieces(tier.RandomPieceStars, pieces);
    // Pays out everything that the rewards hold by now, including what they held before this
    // method, so all additions must precede it.
    player.ClaimDungeonRewards(rewards,
                               {TrackingSource::maze, "maze_level_complete", Format("{0}", globalIndex), TargetCategory::maze_level});

    if (!sectionDone) return;
    // Section rewards are given once per maze state: after section index 2 the count is 3, and
    // finishing that section again pays nothing. The achievement below advances all the same,
    // under a number that counts from 1.
    if (sectionIndex >= player.GetCurrentMazeState()->ReceivedSectionRewardCount)
        GiveSectionRewards(finished, tier, sectionIndex, dungeonNoise["section_complete"]);
    metagame.AchievementEngine->Progress(AchievementDataId(Format("CompleteMazeSection{0}", sectionIndex + 1)), 1, TrackingSource::maze,
                                         "maze_section_complete");
}

// Each reward is entered twice, in the list for the event and directly with the player. The list
// is not claimed afterwards, unlike that of a dungeon; claiming it would pay twice.
void GameFlow::GiveSectionRewards(MazeDungeonFinishedEvent& finished, const MazeRewardData& tier, int32_t section, const QorNoise& noise) {
    Econ econ{TrackingSource::maze, "maze_section_complete", Format("{0}", section), TargetCategory::maze_section};
    auto rewards = std::make_shared<DungeonRewards>(finished.DungeonRewards->DungeonName);
    int32_t points = Draw(noise["maze_points"], tier.SectionMazePoints);
    rewards->MazePoints += points;
    player.GiveMazePoints(points, econ);
    int32_t pieces = Draw(noise["piece_amount"], tier.SectionRandomPieceAmount);
    if (noise["universal"].WithPercentage(tier.SectionUniversalPieceChance)) {
        rewards->AddUniversalHeroPieces(tier.SectionRandomPieceStars, pieces);
        player.GiveUniversalHeroPiece(tier.SectionRandomPieceStars, pieces, econ);
    } else {
        rewards->AddRandomHeroPieces(tier.SectionRandomPieceStars, pieces);
        player.GiveRandomHeroPiece(tier.SectionRandomPieceStars, pieces, econ);
    }
    auto guildRewards = std::make_shared<RewardData>();                     // which the server gives to the guild
    guildRewards->MazePoints = tier.SectionGuildMazePoints;
    guildRewards->Gems = tier.SectionGuildGems;
    finished.ReceivedSectionRewards = true;
    finished.SectionRewards = rewards;
    finished.GuildRewards = guildRewards;
    // Marks this section and those before it as paid, which GiveMazeRewards checks.
    player.SetMazeReceivedSectionRewardCount(section + 1);
}

// --- guild boss ---

Routine GameFlow::GuildBossDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<GuildBossDungeonFinishedEvent> finished) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished, finished->BattleId);
    int32_t previousRank = player.Level();
    bool wasPvPUnlocked = metagame.PvPEngine->PvPUnlocked();
    auto before = player.StateBefore();
    player.IncrementRunningDungeonId();
    if (finished->Won) {
        GiveDungeonRewards(dungeon, *finished->DungeonRewards, conf.dungeons.At(dungeon).ExpGain);
        // Null when no such event is active. Otherwise the boss stays in sight, and the request
        // names the event as the reason.
        auto* neverHides = metagame.ConfigEventEngine->GetActiveTitanNeverHidesEvent();
        player.SetGuildBossKillCount(player.GuildBossKillCount() + 1);
        player.SetGuildBossIsHiding(!neverHides);
        player.SetGuildBossHidingDungeonsBeaten(0);
        // Leaves 0 of 1, so a share worked out from the two is 0 and never divides by zero.
        player.SetGuildBossHpLeft(0);
        player.SetGuildBossHpMax(1);
        // Needs the kill count already raised, as it takes the count less one for the state
        // before.
        TrackGuildBossKill(finished->GuildBossEventId);
        Pb::Messages::C2S_GuildBossKilled request;
        request.EventId = finished->GuildBossEventId.StringValue();
        if (neverHides) request.ConfigEventId = neverHides->Id;
        SendChange(std::move(before), std::move(request));
        auto& guild = *metagame.GuildEngine;
        // Asked for after the kill has been sent. The guild is only loaded for members, the boss
        // for everyone.
        if (guild.IsGuildMember()) guild.LoadGuildInfo(guild.GetGuildId());
        metagame.GuildBossEngine->LoadGuildBossInfo(finished->GuildBossEventId);
    } else {
        player.SetGuildBossHpLeft(finished->GuildBossHpLeft);
        player.SetGuildBossHpMax(finished->GuildBossHpMax);
        SendChange(std::move(before),
                   Pb::Messages::C2S_GuildBossKillFailed{.HpLeft = finished->GuildBossHpLeft, .HpMax = finished->GuildBossHpMax});
    }
    ResetPartyFriendHero();
    UnlockNewFeatures(wasPvPUnlocked, previousRank);
    co_yield Nothing;
}

// Tells how far this kill has moved the personal rewards. If the fifth kill lifts the reward index
// from 1 to 2, it reports 5 kills, 1 new reward step and 3 in all. An event that the configuration
// does not know is not tracked.
void GameFlow::TrackGuildBossKill(const GuildBossEventDataId& event) {
    auto* data = conf.guildBossEvents.Find(event);
    if (!data) return;
    int32_t kills = player.GuildBossKillCount();
    int32_t before = metagame.GuildBossEngine->GetGuildBossPersonalRewardIndex(*data, kills - 1);
    int32_t now = metagame.GuildBossEngine->GetGuildBossPersonalRewardIndex(*data, kills);
    callbacks.Metrics().TrackProgressionChaosTitan(TrackingSource::raid, "raid_complete", event, {1, kills, now - before, now + 1});
}

}
