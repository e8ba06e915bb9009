/*
 * Runs the start and the end of a PvP battle as coroutines that wait for the server's answers.
 * WaitForPvPBattle fills the Run from the start answer or gives up after a time.
 * PvPDungeonFinishedRoutine gives the rewards, sends the result and then stays in WaitForPvPResult
 * for the second answer. Both waits set waitingForResponse and search the action queue through
 * LookForAnswer, which removes nothing.
 */
#include "core/log.h"
#include "core/type_name.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// A PvP battle begins and ends with an answer of the server. It waits in the queue, perhaps behind others, and stays there: those
// before it have their turn later.
template<class Answer>
static std::shared_ptr<Answer> LookForAnswer(const QorGame& game, size_t& inspected) {
    // The caller keeps inspected from frame to frame, so an action is looked at once: after two
    // others it is 2, and the next call starts with the third. This needs a queue that loses
    // nothing at its front during the wait; a removal would shift the indices, and an answer could
    // be skipped.
    while (inspected < game.ActionQueue.size()) {
        auto& action = game.ActionQueue[inspected++];
        EngineLog.Debug("Action: {0}", TypeName(typeid(*action)));
        if (auto answer = std::dynamic_pointer_cast<Answer>(action)) return answer;
    }
    return nullptr;
}

Routine GameFlow::WaitForPvPBattle(Run& run) {
    constexpr float timeout = 30;
    auto& pvp = *metagame.PvPEngine;
    size_t inspected = 0;
    waitingForResponse = true;
    // A timeout or an unknown opponent leaves run.PvpBattle null, which is how failure can be told
    // from success afterwards.
    for (float waited = 0; !run.PvpBattle; waited += callbacks.FrameSeconds()) {
        if (auto answer = LookForAnswer<PvPBattleStartResponseAction>(game, inspected)) {
            // Has to come first: the opponent, season and league below are read from the engine
            // once it has taken in the answer.
            pvp.PvPBattleStartResponse(*answer);
            if (!pvp.GetSelectedPvPOpponentInfo()) break;                   // the season that came with it doesn't know him any more
            run.PvpSeason = pvp.GetCurrentPvPSeasonData();
            run.PvpLeague = pvp.GetPvPLeagueData(pvp.PvPTrophies());
            // An answer without a battle gets an empty one, as null would read as failure.
            run.PvpBattle = answer->Battle ? answer->Battle : std::make_shared<Pb::Game::PvPBattle>();
            callbacks.TrackPvPStart();
            break;
        }
        co_yield Nothing;
        // With frames of 0.5 seconds, waited reaches 30 in the 61st pass and the wait is given up.
        // An answer that comes later stays in the queue until the action table ignores it.
        if (waited < timeout) continue;
        pvp.RemoveSelectedPvPOpponent();
        break;
    }
    waitingForResponse = false;
}

Routine GameFlow::PvPDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<PvPDungeonFinishedEvent> finished) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished, finished->BattleId);
    // Taken before the rewards change the player, since SendChange gets it along with the result.
    auto before = player.StateBefore();
    auto& data = conf.dungeons.At(dungeon);
    if (!data.IsPvPDungeon()) EngineLog.Error("Exiting a PvP battle, but DungeonFinishedEvent is not a PvPDungeonFinishedEvent.");
    if (!finished->PvPLeagueData) EngineLog.Error("Exiting a PvP battle, but PvPLeagueData is null.");
    auto& rewards = *finished->DungeonRewards;
    if (finished->Won) {
        auto* league = finished->PvPLeagueData;
        GiveDungeonRewards(dungeon, rewards, league ? league->ExperienceReward : 0);
        if (league) GiveLeagueChest(*league, data, *finished);
        ReportPvPWin();
    } else
        player.GivePvpPoints(rewards.PvPPoints,
                             {TrackingSource::pvp, "challenge_lost", dungeon.StringValue(), TargetCategory::challenge});
    player.IncrementRunningDungeonId();

    using Pb::Game::PvPBattle;
    Pb::Messages::C2S_PvPBattleResult request;
    request.BattleId = metagame.PvPEngine->PvPInProgressBattleId();
    request.Winner = finished->Won ? PvPBattle::Winner::Attacker : PvPBattle::Winner::Defender;
    if (!finished->RewardChest.IsEmpty())
        request.Chest = player.CreateChestState(metagame.InventoryEngine->GetChest(finished->RewardChest));
    request.PvpPoints = rewards.PvPPoints;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    ResetPartyFriendHero();
    // The scope is a local of this coroutine, so the tracking instance stays in force until the
    // wait for the answer is over.
    co_await WaitForPvPResult();
}

void GameFlow::GiveLeagueChest(const PvPLeagueData& league, const DungeonData& dungeon, BaseDungeonFinishedEvent& finished) {
    const ChestDataId none, *kinds[] = {&none, &league.CommonChestId, &league.RareChestId, &league.EpicChestId, &league.LegendaryChestId};
    auto odds = metagame.DungeonEngine->GetChestRarityOdds();
    // The bucket is an index into kinds: 0 gives no chest, 3 the epic one. An index of 5 or more
    // falls back to none, and so would a negative one, which turns into a huge size_t.
    auto rarity = size_t(game.Random.Next().GetBucket(1000, odds));
    WonChest won;
    won.Kind = rarity < std::size(kinds) ? *kinds[rarity] : none;
    won.RuneQualityChances = dungeon.RuneQualityChances;
    won.NameKey = league.ChestNameKey();
    won.Icon = league.ChestIcon;
    won.Source = ChestSource::PvP;
    won.Tracking = TrackingSource::pvp;
    GiveRewardChest(won, finished);
}

void GameFlow::ReportPvPWin() {
    auto& achievements = *metagame.AchievementEngine;
    achievements.ProgressAllValid("PvPAttackWin", 1, TrackingSource::pvp, "challenge_complete");
    auto* leader = metagame.HeroEngine->TryGetHero(metagame.PartyEngine->GetCurrentParty(PartyType::PvP).Leader());
    // Without a leader just the general achievement advances; a leader with two traits makes three
    // calls in total.
    if (!leader) return;
    for (auto trait : Enumerate(leader->HeroData().Traits))
        achievements.ProgressAllValid(Format("PvPAttackWinTrait{0}", trait), 1, TrackingSource::pvp, "challenge_complete");
}

Routine GameFlow::WaitForPvPResult() {
    size_t inspected = 0;
    waitingForResponse = true;
    // Has no timeout, unlike WaitForPvPBattle: it goes on until the answer comes or other code
    // clears waitingForResponse.
    while (waitingForResponse) {
        if (auto answer = LookForAnswer<PvPBattleResultResponseAction>(game, inspected)) {
            metagame.PvPEngine->PvPBattleResultResponse(*answer);
            waitingForResponse = false;
            auto& metrics = callbacks.Metrics();
            // If the season or the history is missing, the trophies are not reported, but the
            // activity below still is.
            if (answer->Season && answer->History)
                metrics.TrackProgressionPvPTrophies(TrackingSource::pvp, "pvp_attack", PvPSeasonDataId(answer->Season->SeasonId.Get()),
                                                    answer->History->AttackerTrophyChange, answer->Season->Trophies);
            metrics.TrackActivity("complete_pvp", "");
        }
        co_yield Nothing;
    }
}

}
