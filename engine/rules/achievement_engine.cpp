/*
 * Turns progress on achievements into events and reports lasting ones to the games service.
 * ProgressAllValid calls Progress for the members of a family; Progress posts an event while the
 * achievement is in progress and otherwise reports the count already reached. The player's count
 * is only read here, not raised.
 */
#include "engine/rules/achievement_engine.h"

#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/game_events.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"

namespace Qor::Engine {

bool AchievementEngine::IsValid(const AchievementDataId& achievement) const { return conf.achievements.Contains(achievement); }

// A family is a ladder of goals over one count: its members are numbered, and from 02 on the first gap ends it.
void AchievementEngine::ProgressAllValid(std::string_view family, int32_t increase, TrackingSource source, const std::string& action) {
    // Numbers below 10 get a leading zero. The first is tried unchecked, since Progress ignores
    // unknown ids; with 01, 02 and 04 in the config, 04 is not reached.
    for (int32_t number = 1;; number++) {
        AchievementDataId id(Format("{0}{1}{2}", family, number < 10 ? "0" : "", number));
        if (number > 1 && !IsValid(id)) return;
        Progress(id, increase, source, action);
    }
}

void AchievementEngine::Progress(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action) {
    auto* data = conf.achievements.Find(achievement);
    // Daily achievements stand still while the DailyQuests feature is on.
    if (!data || (data->Type == AchievementType::Daily && metagame.IsFeatureEnabled("DailyQuests"))) return;
    if (player.GetAchievementStage(achievement) != AchievementStage::InProgress) return UpdateExternalProgression(achievement);
    auto event = std::make_shared<AchievementProgressionEvent>();
    event->AchievementDataId = achievement;
    event->Increase = increase;
    event->Source = source;
    event->Action = action;
    // Noted now, because another operation may be current by the time the event is handled.
    event->TrackingInstanceId = callbacks.CurrentTrackingInstanceId();
    PostToBattle(event);
}

void AchievementEngine::PostToBattle(std::shared_ptr<GameEvent> event) {
    if (auto& battle = game.BattleEngine()) battle->EventsPost(std::move(event));
    else Post(std::move(event));
}

// The games service of the device hears of lasting achievements.
void AchievementEngine::UpdateExternalProgression(const AchievementDataId& achievement) {
    // The id must be in the config, which Progress has made sure of.
    auto& data = conf.achievements.At(achievement);
    int32_t progression = player.GetAchievementProgression(achievement), goal = data.Goal;
    if (data.Type != AchievementType::Persistent || progression <= 0) return;
    // The answer may come after this method has returned, so the numbers are copied; callbacks is
    // held by reference and has to outlive the request.
    callbacks.SocialLocalUserAuthenticated([=, &callbacks = callbacks](bool signedIn) {
        if (!signedIn) return;
        callbacks.SocialReportProgress(achievement.StringValue(), progression, goal, [=](bool success) {
            EngineLog.Debug("Achievement {0} progress {1}, result {2}", achievement, progression, success);
        });
    });
}

}
