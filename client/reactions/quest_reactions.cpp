#include "client/reactions/quest_reactions.h"

#include "client/missing.h"
#include "client/shell/client_handler.h"
#include "engine/foundation/game_events.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/events/achievement_engine.h"

namespace Qor::Client {

using namespace Engine;

void CountStep(QorGame& game, const AchievementProgressionEvent& step) {
    game.Metagame().AchievementEngine->ProcessProgression(step.AchievementDataId, step.Increase, step.Source, step.Action, step.TrackingInstanceId);
}

void QuestReactions::HandleEvent(const AchievementProgressionEvent& event) { CountStep(hub.Game, event); }
void QuestReactions::HandleEvent(const AchievementProgressedEvent& event) { Missing(); }
void QuestReactions::HandleEvent(const AchievementRefreshDailyEvent& event) { Missing(); }
void QuestReactions::HandleEvent(const AchievementRefreshWeeklyEvent& event) { Missing(); }
void QuestReactions::HandleEvent(const AchievementRefreshMonthlyEvent& event) { Missing(); }
void QuestReactions::HandleEvent(const AchievementRefreshPvpEvent& event) { Missing(); }
void QuestReactions::HandleEvent(const DailyQuestProgressedEvent& event) { Missing(); }

}
