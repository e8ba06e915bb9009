/*
 * Counts steps towards the goals of achievements, pays out completed ones and starts their
 * successors. Progress only posts a step; ProcessProgression counts it later, stores the result,
 * sends the change and posts what came of it. TryCollect takes a completed achievement, and its
 * own reports to the completion families go through Progress again, so one collection can move
 * other achievements.
 */
#include "engine/rules/events/achievement_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

bool AchievementEngine::IsValid(const AchievementDataId& achievement) const { return conf.achievements.Contains(achievement); }

bool AchievementEngine::IsActive(const AchievementDataId& achievement) const {
    auto stage = player.GetAchievementStage(achievement);
    return stage == AchievementStage::InProgress || stage == AchievementStage::Completed;
}

std::vector<AchievementDataId> AchievementEngine::GetActive(AchievementType kind) const {
    std::vector<AchievementDataId> active;
    // Without slots in the globals a rotating kind yields nothing, even if the player still has
    // achievements of it. Persistent is tested first because GetSlots throws for it.
    if (kind != AchievementType::Persistent && GetSlots(kind).empty()) return active;
    for (auto& [id, data] : conf.achievements)
        if (data.Type == kind && IsActive(id)) active.push_back(id);
    return active;
}

std::vector<AchievementDataId> AchievementEngine::GetClaimablePersistentAchievements() const {
    auto claimable = GetActive(AchievementType::Persistent);
    std::erase_if(claimable, [&](auto& id) { return player.GetAchievementStage(id) != AchievementStage::Completed; });
    return claimable;
}

void AchievementEngine::ResetAchievements() { dispatcher.Send(Pb::Messages::C2S_AchievementReset{.Time = Now()}); }

// --- progress ---

// A family is a ladder of goals over one count: its members are numbered, and from 02 on the first gap ends it.
void AchievementEngine::ProgressAllValid(std::string_view family, int32_t increase, TrackingSource source, const std::string& action) {
    // Number 01 is passed on unchecked, as Progress drops an unknown id. With 01, 02 and 04
    // configured, 01 and 02 get the step and the loop ends at 03.
    for (int32_t number = 1;; number++) {
        AchievementDataId id(Format("{0}{1}{2}", family, number < 10 ? "0" : "", number));
        if (number > 1 && !IsValid(id)) return;
        Progress(id, increase, source, action);
    }
}

void AchievementEngine::Progress(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action) {
    auto* data = conf.achievements.Find(achievement);
    // Achievements of the Daily type stand still while the DailyQuests feature is on.
    if (!data || (data->Type == AchievementType::Daily && metagame.IsFeatureEnabled("DailyQuests"))) return;
    // Outside InProgress the step is dropped, but the stored progression of a lasting achievement
    // is still reported to the games service.
    if (player.GetAchievementStage(achievement) != AchievementStage::InProgress) return UpdateExternalProgression(achievement);
    auto event = std::make_shared<AchievementProgressionEvent>();
    event->AchievementDataId = achievement;
    event->Increase = increase;
    event->Source = source;
    event->Action = action;
    // Kept with the step, because the operation's tracking scope may be over by the time the step
    // is counted.
    event->TrackingInstanceId = callbacks.CurrentTrackingInstanceId();
    PostToBattle(event);
}

// Checks the stage anew, as several steps can be posted before the first is counted: once one of
// them completes the achievement, the rest are dropped.
void AchievementEngine::ProcessProgression(const AchievementDataId& achievement, int32_t increase, TrackingSource source,
                                           const std::string& action, std::optional<int32_t> trackingInstance) {
    auto* data = conf.achievements.Find(achievement);
    if (!data) return EngineLog.Error("Tried to process progress for invalid achievement {0}", achievement);
    if (player.GetAchievementStage(achievement) != AchievementStage::InProgress) return; // since the step was posted
    // Declared outside the condition so that it lasts to the end of the method and covers the
    // metrics below.
    TrackingScope scope;
    if (trackingInstance) scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::quest_progress_delayed, *trackingInstance);

    // A Guardian achievement follows the player's level, whatever the step says.
    bool followsLevel = achievement.StringValue().starts_with("Guardian");
    int32_t progression = player.GetAchievementProgression(achievement);
    if (followsLevel && progression >= player.Level()) return;
    // At progression 12 and level 15 the step is 3, whatever increase was passed.
    int32_t step = followsLevel ? player.Level() - progression : increase;
    // Added in 64 bits so that a large step can't overflow. With goal 10, progression 8 and step 5
    // the sum is 13: 10 is stored, while the metrics get 13.
    int64_t sum = int64_t(progression) + step;
    auto reached = int32_t(std::min<int64_t>(data->Goal, sum));
    bool completed = sum >= data->Goal;

    // Must be taken before the first change to the player, since SendChange passes it on as the
    // state from which the request started.
    auto before = player.StateBefore();
    player.SetAchievementProgression(achievement, reached);
    if (completed) {
        player.SetAchievementStage(achievement, AchievementStage::Completed);
        callbacks.Metrics().TrackActivity("complete_quest", "");
    }
    callbacks.Metrics().TrackProgressionQuest(source, action, achievement, step, int32_t(std::min<int64_t>(sum, INT32_MAX)),
                                              AchievementStage::InProgress, player.GetAchievementStage(achievement));
    // A step that neither completes nor moves the count ends here, after the metrics but before
    // any request or event. A step of 0 below the goal is such a case.
    if (!completed && reached == progression) return;
    Pb::Messages::C2S_AchievementProgression request;
    request.AchievementId = achievement.StringValue();
    // The level decides here, not the step, so the request carries 0.
    request.Increase = followsLevel ? 0 : increase;
    SendChange(std::move(before), std::move(request));
    auto event = std::make_shared<AchievementProgressedEvent>();
    event->AchievementDataId = achievement;
    event->Completed = completed;
    PostToBattle(event);
}

// --- collection ---

static const std::string questComplete = "quest_complete";

// Rewards, stage, slot and successor all change between StateBefore and SendChange, so that they
// travel as one change. Keep new changes to the player inside that span.
bool AchievementEngine::TryCollect(const AchievementDataId& achievement) {
    auto& data = conf.achievements.At(achievement);
    auto stage = player.GetAchievementStage(achievement);
    // Read now because a rotating achievement may be removed below, before StartNext needs its
    // count.
    int32_t progression = player.GetAchievementProgression(achievement);
    if (stage != AchievementStage::Completed) {
        EngineLog.Error("Tried to collect achievement {0} where stage was {1}", achievement, stage);
        return false;
    }
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::collect_quest_rewards);
    auto before = player.StateBefore();
    ClaimAchievementRewards(data, {TrackingSource::quest, questComplete, achievement.StringValue(), TargetCategory::quest});
    player.SetAchievementStage(achievement, AchievementStage::Collected);
    callbacks.Metrics().TrackProgressionQuest(TrackingSource::quest, questComplete, achievement, 0, progression, stage,
                                              AchievementStage::Collected);

    bool rotates = data.Type != AchievementType::Persistent;
    // A OneTime achievement keeps its Collected stage, which bars it in IsCandidate.
    if (rotates && !data.OneTime) player.RemoveAchievement(achievement); // can be drawn again
    if (rotates) player.ClearAchievementSlot(data.Type, achievement);
    ProgressAllValid(Format("{0}Completion", data.Type), 1, TrackingSource::quest, questComplete);
    // Asked after the achievement has left its slot, so that collecting the last one can find a
    // count of 0.
    if (rotates && player.GetAchievementCount(data.Type) == 0)
        ProgressAllValid(Format("{0}CompletionAll", data.Type), 1, TrackingSource::quest, questComplete);
    StartNext(data, progression);
    SendChange(std::move(before), Pb::Messages::C2S_AchievementCollected{.AchievementId = achievement.StringValue()});
    return true;
}

// The step of 0 completes an achievement that takes over enough.
void AchievementEngine::StartNext(const AchievementData& collected, int32_t progression) {
    auto* next = conf.achievements.Find(collected.NextAchievementId);
    // A successor that has already been started, completed or collected keeps its stage and count.
    if (!next || player.GetAchievementStage(next->Id) != AchievementStage::None) return;
    // A Cumulative successor with goal 25 that follows a goal of 10 starts at 10, any other at 0.
    // Progress beyond the old goal isn't carried over, as ProcessProgression capped it.
    player.AddAchievement(next->Id, AchievementStage::InProgress, next->Cumulative ? progression : 0);
    Progress(next->Id, 0, TrackingSource::quest, questComplete);
}

// An achievement that comes again gives its listed heroes only once in a login.
void AchievementEngine::ClaimAchievementRewards(const AchievementData& achievement, const Econ& econ) {
    auto give = [&](const HeroDataId& hero) { metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Quest, econ); };
    // Only the listed heroes are held back on a repeat; the materials and other rewards below are
    // given again.
    if (std::ranges::find(heroesGiven, achievement.Id) == heroesGiven.end()) {
        heroesGiven.push_back(achievement.Id);
        std::ranges::for_each(achievement.HeroIds, give);
    }
    // Only the first element decides which materials are given, and None stands in when there is
    // none.
    auto element = achievement.Elements.empty() ? Elements::None : achievement.Elements.front();
    auto& rewards = *metagame.RewardEngine;
    const std::pair<int32_t, HeroDataId> materials[] = {
        {achievement.Star3ExpMaterials, rewards.GetExpMaterialId(Rarity::Rare, element)},
        {achievement.Star4ExpMaterials, rewards.GetExpMaterialId(Rarity::Epic, element)},
        {achievement.Star5ExpMaterials, rewards.GetExpMaterialId(Rarity::Legendary, element)},
        {achievement.Star4EvolveMaterials, rewards.GetEvolveMaterialId(Rarity::Epic, element)},
        {achievement.Star5EvolveMaterials, rewards.GetEvolveMaterialId(Rarity::Legendary, element)},
    };
    // Materials are heroes too and are given one by one: a count of 2 makes two calls, a count of
    // 0 none.
    for (auto& [count, hero] : materials)
        for (int32_t given = 0; given < count; given++) give(hero);

    // Works on a copy, so the shared config keeps its list. The heroes are cleared because they
    // were dealt with above and ClaimRewards must not see them again.
    RewardData others = achievement;
    others.HeroIds.clear();
    rewards.ClaimRewards(others, {achievement.Elements, HeroSource::Quest, econ});
}

// --- the games service of the device, which hears of lasting achievements ---

void AchievementEngine::OnExternalAuthenticated() {
    for (auto& [id, data] : conf.achievements) UpdateExternalProgression(id);
}

void AchievementEngine::UpdateExternalProgression(const AchievementDataId& achievement) {
    auto& data = conf.achievements.At(achievement);
    int32_t progression = player.GetAchievementProgression(achievement), goal = data.Goal;
    // Rotating achievements and those without any progress aren't reported.
    if (data.Type != AchievementType::Persistent || progression <= 0) return;
    // The answer may come after this method has returned, so the id, progression and goal are
    // captured as copies. Only callbacks is held by reference and has to outlive the request.
    callbacks.SocialLocalUserAuthenticated([=, &callbacks = callbacks](bool signedIn) {
        if (!signedIn) return;
        callbacks.SocialReportProgress(achievement.StringValue(), progression, goal, [=](bool success) {
            EngineLog.Debug("Achievement {0} progress {1}, result {2}", achievement, progression, success);
        });
    });
}

}
