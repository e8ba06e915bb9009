/*
 * Tracks the player's daily quests and boosts and hands out their rewards. The server's messages
 * fill the batch index, the quest states, the last refresh and the boost position, and the getters
 * combine these with the configured tables. A claim gives the reward locally first, sends the
 * request, and leaves the callback and the opened chest in metagame.PendingServer. The matching
 * response takes both out again, and Release tells the caller and yields the chest event. The
 * refresh and the cheats send a request and leave new quest states to the server's answer.
 */
#include "engine/rules/events/daily_quest_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/chests/reward_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

using QuestState = Pb::Game::DailyQuestState;
using QuestStage = QuestState::QuestStage;

// --- quests ---

// The last one that the player has reached.
const DailyQuestBatch& DailyQuestEngine::GetCurrentDailyQuestBatch() const {
    // Static because the method returns a reference, which must outlive the call. Callers then see
    // a batch without quests, boosts or a complete-all quest.
    static const DailyQuestBatch none;
    auto& batches = conf.dailyQuestBatches;
    if (batches.empty()) return none;
    // This and the search below rely on batches sorted by rising Index. With indexes 0, 5 and 9
    // and a player at 7, the last batch is not reached yet, and the search from the back stops at
    // 5. A player below the first index still gets the first batch.
    if (dailyQuestBatchIndex >= batches.back().Index) return batches.back();
    auto reached = std::find_if(batches.rbegin(), batches.rend(), [&](auto& batch) { return batch.Index <= dailyQuestBatchIndex; });
    return reached == batches.rend() ? batches.front() : *reached;
}

// A quest without a state counts as in progress, with progress 0. The stage is cast by number, so
// the protocol's enum and DailyQuestStage must keep the same values.
DailyQuestStage DailyQuestEngine::GetDailyQuestStage(const DailyQuestDataId& quest) const {
    auto* state = dailyQuestStates.Find(quest);
    return state ? DailyQuestStage((*state)->Stage) : DailyQuestStage::InProgress;
}

int32_t DailyQuestEngine::GetDailyQuestProgress(const DailyQuestDataId& quest) const {
    auto* state = dailyQuestStates.Find(quest);
    return state ? (*state)->Progression : 0;
}

int32_t DailyQuestEngine::GetDailyQuestRequirement(const DailyQuestData& quest) const {
    // Ordinary quests have a fixed requirement; that of a complete-all quest is counted from the
    // batch it belongs to, which need not be the current one. With five quests, one of them at
    // RequirementsNotMet, it is 4. Quests without a state count as open, and a complete-all quest
    // that no batch names requires 0.
    if (quest.TaskType != DailyTaskType::CompleteAll) return quest.ConfiguredRequirement;
    auto own = std::ranges::find(conf.dailyQuestBatches, quest.Id, &DailyQuestBatch::CompleteAllQuest);
    if (own == conf.dailyQuestBatches.end()) return 0;
    auto isOpen = [&](auto& id) { return GetDailyQuestStage(id) != DailyQuestStage::RequirementsNotMet; };
    return int32_t(std::ranges::count_if(own->QuestIds, isOpen));
}

std::string DailyQuestEngine::GetDailyQuestDescription(const DailyQuestData& quest) const {
    return Format(GetLocalization(Format("dailyquest.{0}.desc", quest.Id)), GetDailyQuestRequirement(quest));
}

// What can be claimed comes first, then a running quest, then the boost that still needs time.
std::pair<DailyQuestDataId, DailyBoostDataId> DailyQuestEngine::GetFirstActiveQuestOrBoost() const {
    auto& batch = GetCurrentDailyQuestBatch();
    // A copy, since the complete-all quest is appended to it. Standing last, that quest is picked
    // only when no ordinary quest is in the same stage.
    auto quests = batch.QuestIds;
    if (!batch.CompleteAllQuest.IsEmpty()) quests.push_back(batch.CompleteAllQuest);
    auto first = [&](DailyQuestStage stage) {
        auto found = std::ranges::find(quests, stage, [&](auto& quest) { return GetDailyQuestStage(quest); });
        return found == quests.end() ? DailyQuestDataId() : *found;
    };
    if (auto completed = first(DailyQuestStage::Completed); !completed.IsEmpty()) return {completed, {}};
    auto running = first(DailyQuestStage::InProgress);
    auto* boost = TryGetCurrentDailyBoostData(batch);
    // A boost that is ready goes before a running quest; one still waiting is offered only when no
    // quest runs. With a quest running, 30 seconds left gives the quest and 0 gives the boost.
    if (boost && (running.IsEmpty() || DailyBoostTimerSecondsRemaining(boost->Id) < 1)) return {{}, boost->Id};
    return {running, {}};
}

// Rows are ordered by the level from which they hold.
template<class Id, class Row>
static const RewardData* FindReward(const QorConfig& conf, const OrderedMap<Id, std::vector<Row>>& table, const Id& id, int32_t level,
                                    std::string_view kind) {
    // The last row that fits wins, so rows must be sorted by rising RewardRank. For ranks 1, 10
    // and 20, a player at level 15 gets the row of rank 10.
    const Row* found = nullptr;
    if (auto* rows = table.Find(id))
        for (auto& row : *rows)
            if (row.RewardRank <= level) found = &row;
    // An unknown id, a level below the first row and a RewardId missing from the rewards all end
    // here: with a warning and null, which the claims turn into a refusal.
    auto* reward = found ? conf.rewards.Find(found->RewardId) : nullptr;
    if (!reward) EngineLog.Warning("Couldn't find rewards for daily {0} {1}!", kind, id);
    return reward;
}

const RewardData* DailyQuestEngine::GetDailyQuestReward(const DailyQuestDataId& quest) const {
    return FindReward(conf, conf.dailyQuestRewards, quest, player.Level(), "quest");
}

std::shared_ptr<OpenRewardChestEvent> DailyQuestEngine::Give(const RewardData& reward, HeroSource heroSource, const Econ& econ) {
    std::shared_ptr<OpenRewardChestEvent> opened;
    // ClaimRewards gets the address of the local pointer, through which it can hand back the chest
    // event that the claim later keeps for the server's response.
    metagame.RewardEngine->ClaimRewards(reward,
                                        {.ScrollElements = reward.Elements, .HeroSource = heroSource, .Econ = econ, .ChestEvent = &opened});
    return opened;
}

void DailyQuestEngine::ClaimDailyQuest(const DailyQuestDataId& quest, std::function<void(bool)> callback) {
    // Only a completed quest can be claimed. The stage is set to Claimed further down without
    // waiting for the server, so a second call is refused here.
    auto* reward = GetDailyQuestStage(quest) == DailyQuestStage::Completed ? GetDailyQuestReward(quest) : nullptr;
    if (!reward) return callback(false);
    auto& id = quest.StringValue();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::collect_quest_rewards);
    // Must be taken before Give changes the player, because SendChange gets it as the state from
    // before the claim.
    auto before = player.StateBefore();
    Econ econ{TrackingSource::daily_quest, "daily_quest_complete", id, TargetCategory::daily_quest};
    auto opened = Give(*reward, HeroSource::DailyQuest, econ);
    // At finds an entry here: a quest without a state would have counted as InProgress and been
    // refused above.
    dailyQuestStates.At(quest)->Stage = QuestStage::Claimed;
    callbacks.Metrics().TrackProgressionQuest(econ.Source, econ.Action, quest, 0, GetDailyQuestProgress(quest), DailyQuestStage::Completed,
                                              DailyQuestStage::Claimed);
    SendChange(std::move(before), Pb::Messages::C2S_DailyQuestClaim{.DailyQuestId = id, .Time = Now()});
    // The caller hears true only when DailyQuestClaimResponse arrives; up to here it has been told
    // nothing.
    metagame.PendingServer.ClaimQuestAction = std::move(callback);
    metagame.PendingServer.ClaimQuestResultEvent = opened;
}

// --- every day ---

void DailyQuestEngine::SetLastRefresh(int64_t time) {
    dailyQuestsLastRefreshed = time;
    int32_t offset = conf.globals->UtcOffset;
    // Computed for the log alone. SecondsUntilDailyRefresh derives the next game day anew from
    // dailyQuestsLastRefreshed.
    int64_t next = NextGameDay(time, offset);
    EngineLog.Debug("Next daily quest refresh at {0} nextMidnightUTC: {1} nextMidnightOffsetted: {2} dailyLastRefreshedUTC: {3} "
                    "dailyLastRefefreshedOffsetted {4}",
                    next, next, GameTime(next, offset), time, GameTime(time, offset));
}

int64_t DailyQuestEngine::SecondsUntilDailyRefresh() const {
    return SecondsUntilRefresh(NextGameDay(dailyQuestsLastRefreshed, conf.globals->UtcOffset), clock.Time());
}

// The server answers with the new quests.
void DailyQuestEngine::TryRefreshDailyQuests() {
    if (!GetCurrentDailyQuestBatch().RefreshDaily || SecondsUntilDailyRefresh() > 0) return;
    EngineLog.Debug("Refreshing daily quests at {0}", clock.Time());
    // Set before the answer is there, so that the next call, a second later, finds the refresh no
    // longer due and doesn't send the request again. DailyQuestsInit later replaces it with the
    // server's time.
    SetLastRefresh(clock.Time());
    dispatcher.Send(Pb::Messages::C2S_DailyQuestsRefresh{.Time = Now()});
}

// --- boosts ---

const DailyBoostData* DailyQuestEngine::TryGetCurrentDailyBoostData() const {
    return TryGetCurrentDailyBoostData(GetCurrentDailyQuestBatch());
}

const DailyBoostData* DailyQuestEngine::TryGetCurrentDailyBoostData(const DailyQuestBatch& batch) const {
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    // With three boosts, index 3 means that all are claimed and gives null.
    auto index = size_t(dailyBoostIndex);
    return index < batch.BoostIds.size() ? conf.dailyBoosts.Find(batch.BoostIds[index]) : nullptr;
}

const RewardData* DailyQuestEngine::GetDailyBoostReward(const DailyBoostDataId& boost) const {
    return FindReward(conf, conf.dailyBoostRewards, boost, player.Level(), "boost");
}

int32_t DailyQuestEngine::DailyBoostTimerSecondsRemaining(const DailyBoostDataId& boost) const {
    auto* data = conf.dailyBoosts.Find(boost);
    if (!data || dailyBoostLastClaimed == 0) return 0;
    // Counts from the last claim of any boost, with the duration of the one asked for. Claimed at
    // 1,000,000 ms with a timer of 600 seconds, at 1,300,000 ms there are 300 seconds left. The
    // division rounds down, so the last 999 ms already count as ready. The product is taken in 64
    // bits, as milliseconds could overflow 32.
    return int32_t(std::max<int64_t>(0, (dailyBoostLastClaimed + data->TimerSeconds * int64_t(1000) - clock.Time()) / 1000));
}

void DailyQuestEngine::ClaimDailyBoost(const DailyBoostDataId& boost, std::function<void(bool)> callback) {
    // An unknown boost passes the timer check with 0 seconds and is refused for want of a reward.
    auto* reward = DailyBoostTimerSecondsRemaining(boost) > 0 ? nullptr : GetDailyBoostReward(boost);
    if (!reward) return callback(false);
    auto& id = boost.StringValue();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::claim_daily_boost_rewards);
    auto before = player.StateBefore();
    Econ econ{TrackingSource::daily_boost, "daily_boost_claimed", id, TargetCategory::daily_quest};
    auto opened = Give(*reward, HeroSource::DailyBoost, econ);
    // Moves on to the batch's next boost, whose timer starts with the line below. The metrics get
    // the raised index, so the first claim reports 1.
    dailyBoostIndex++;
    dailyBoostLastClaimed = clock.Time();
    callbacks.Metrics().TrackProgressionQuest(econ.Source, econ.Action, boost, dailyBoostIndex);
    SendChange(std::move(before), Pb::Messages::C2S_DailyBoostClaim{.DailyBoostId = id, .Time = Now()});
    metagame.PendingServer.ClaimBoostAction = std::move(callback);
    metagame.PendingServer.ClaimBoostResultEvent = opened;
}

// --- what the server tells ---

Routine DailyQuestEngine::DailyQuestsInit(const Engine::DailyQuestsInit& action) {
    // Replaces everything known so far, unlike DailyQuestStatesUpdated, which leaves quests alone
    // that its list doesn't name. Of two states with the same id the first is kept.
    dailyQuestBatchIndex = action.DailyQuestBatchIndex;
    dailyQuestStates.Clear();
    for (auto& state : action.DailyQuestStates) {
        DailyQuestDataId id(state->Id.Get());
        if (dailyQuestStates.Contains(id)) EngineLog.Warning("Duplicate daily quest state with id {0}!", id);
        else dailyQuestStates.Add(id, state);
    }
    SetLastRefresh(TimeOf(action.DailyQuestsLastRefreshed));
    dailyBoostIndex = action.DailyBoostIndex;
    dailyBoostLastClaimed = TimeOf(action.DailyBoostLastClaimed);
    TellOfNews();
    co_return;
}

Routine DailyQuestEngine::DailyQuestStatesUpdated(const Engine::DailyQuestStatesUpdated& action) {
    for (auto& state : action.DailyQuestStates) {
        DailyQuestDataId id(state->Id.Get());
        // Must be read before Set replaces the old state. From 3 to 5 gives 2; a quest not known
        // before starts from 0.
        int32_t progress = state->Progression - GetDailyQuestProgress(id);
        dailyQuestStates.Set(id, state);
        if (state->Stage == QuestStage::InProgress && progress > 0) {
            EngineLog.Debug("Quest {0} was progressed by {1}!", id, progress);
            PostProgress(id, false);
        } else if (state->Stage == QuestStage::Completed && progress != 0) {
            EngineLog.Debug("Quest {0} was completed!", id);
            PostProgress(id, true);
        }
    }
    TellOfNews();
    co_return;
}

// To the player, quests and feats of a day are one thing.
void DailyQuestEngine::TellOfNews() {
    auto news = std::make_shared<AchievementRefreshDailyEvent>();
    news->NewDailyAchievementAvailable = true;
    Post(std::move(news));
}

void DailyQuestEngine::PostProgress(const DailyQuestDataId& quest, bool completed) {
    auto event = std::make_shared<DailyQuestProgressedEvent>();
    event->DailyQuestId = quest;
    event->Completed = completed;
    PostToBattle(std::move(event));
}

Routine DailyQuestEngine::DailyQuestClaimResponse(const Engine::DailyQuestClaimResponse& action) {
    auto& pending = metagame.PendingServer;
    // Each slot is emptied as it is read, so another response without a new claim finds nothing to
    // tell. Release is a coroutine and takes its parameters by value, which keeps them alive in
    // its frame after the action is gone.
    return Release(std::exchange(pending.ClaimQuestAction, nullptr), std::exchange(pending.ClaimQuestResultEvent, nullptr),
                   action.DynamicEventPointsReward);
}

Routine DailyQuestEngine::DailyBoostClaimResponse(const Engine::DailyBoostClaimResponse& action) {
    auto& pending = metagame.PendingServer;
    return Release(std::exchange(pending.ClaimBoostAction, nullptr), std::exchange(pending.ClaimBoostResultEvent, nullptr),
                   action.DynamicEventPointsReward);
}

Routine DailyQuestEngine::Release(std::function<void(bool)> callback, std::shared_ptr<ResultEvent> result,
                                  std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>> points) {
    if (callback) callback(true);
    // Without an opened chest the cast gives null, and nothing is yielded; the points travel only
    // with the chest event.
    if (auto opened = std::dynamic_pointer_cast<OpenRewardChestEvent>(result)) {
        opened->DynamicEventPointsReward = std::move(points);
        opened->BackScreen = ScreenType::DailyQuests;
        co_yield opened;
    }
}

// --- for developers: the server answers with new states ---

void DailyQuestEngine::CheatProgression(int32_t increment) { Cheat(increment, false); }
void DailyQuestEngine::CheatProgressionAll(int32_t increment) { Cheat(increment, true); }

void DailyQuestEngine::Cheat(int32_t increment, bool all) {
    Pb::Messages::C2S_DailyQuestCheatStates request;
    auto& batch = GetCurrentDailyQuestBatch();
    // Says whether quests may still be advanced. Unless all are wanted, it turns false after the
    // first quest in progress; later quests are then sent unchanged, and those without a state are
    // left out.
    bool advance = true;
    for (auto& id : batch.QuestIds) {
        auto* data = conf.dailyQuests.Find(id);
        auto* known = dailyQuestStates.Find(id);
        if (!data || (!known && !advance)) continue;
        // A known state is shared with dailyQuestStates, so the changes below show locally at
        // once. A new one goes only into the request.
        auto state = known ? *known : std::make_shared<QuestState>();
        state->Id = id.StringValue();
        if (advance && state->Stage == QuestStage::InProgress) {
            int32_t required = GetDailyQuestRequirement(*data);
            // Capped so that the comparison below can hit exactly: 8 plus 5 with 10 required
            // becomes 10, and the quest is completed.
            state->Progression = std::min(state->Progression + increment, required);
            if (state->Progression == required) state->Stage = QuestStage::Completed;
            advance = all;
        }
        request.DailyQuestStates.push_back(state);
    }
    // The complete-all quest goes along as last known; nothing is advanced for it here.
    if (auto* last = dailyQuestStates.Find(batch.CompleteAllQuest)) request.DailyQuestStates.push_back(*last);
    dispatcher.Send(request);
}

void DailyQuestEngine::CheatReset(int32_t batchIndex) { dispatcher.Send(Pb::Messages::C2S_DailyQuestCheatReset{.BatchIndex = batchIndex}); }

}
