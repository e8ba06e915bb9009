/*
 * Passes achievement steps back to the rules and shows the player what has moved. Progress events
 * refresh the tabs at once, then start a routine that waits until the screen is free before it
 * sends a notification. Feats and quests share MayShow and nextAt, so that they take turns, but
 * each kind remembers its own last message. Progress is read after the wait, not from the event,
 * so steps that pile up meanwhile are told as one.
 */
#include "client/reactions/quest_reactions.h"

#include "client/screens/events/achievement_client.h"
#include "client/screens/events/daily_quests_client.h"
#include "client/screens/heroes/summon_client.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"

namespace Qor::Client {

using namespace Engine;

// A free function that needs only the game, so steps can be counted without a QuestReactions
// object.
void CountStep(QorGame& game, const AchievementProgressionEvent& step) {
    game.Metagame().AchievementEngine->ProcessProgression(step.AchievementDataId, step.Increase, step.Source, step.Action, step.TrackingInstanceId);
}

void QuestReactions::HandleEvent(const AchievementProgressionEvent& event) { CountStep(hub.Game, event); }

// --- what has moved -----------------------------------------------------------------------------------------------------------

void QuestReactions::RefreshTabs() {
    hub.MetaClient->AchievementClient->Refresh();
    hub.MetaClient->DailyQuestsClient->Refresh();
}
void QuestReactions::RefreshIfNew(bool isNew) {
    // The markers are refreshed in every case, the tabs only when something new has become
    // available.
    hub.MarkerManager->RefreshAllMarkers();
    if (isNew) RefreshTabs();
}
void QuestReactions::HandleEvent(const AchievementRefreshDailyEvent& event) { RefreshIfNew(event.NewDailyAchievementAvailable); }
void QuestReactions::HandleEvent(const AchievementRefreshWeeklyEvent& event) { RefreshIfNew(event.NewWeeklyAchievementAvailable); }
void QuestReactions::HandleEvent(const AchievementRefreshMonthlyEvent& event) { RefreshIfNew(event.NewMonthlyAchievementAvailable); }
void QuestReactions::HandleEvent(const AchievementRefreshPvpEvent& event) { RefreshIfNew(event.NewPvpAchievementAvailable); }

void QuestReactions::HandleEvent(const AchievementProgressedEvent& event) {
    RefreshTabs();
    // The tabs are current already; only the notification has to wait, so it runs as a routine of
    // its own.
    hub.Start("AchievementProgressed", ShowFeat(event.AchievementDataId));
}
void QuestReactions::HandleEvent(const DailyQuestProgressedEvent& event) {
    RefreshTabs();
    hub.Start("QuestProgressed", ShowQuest(event.DailyQuestId, event.Completed));
}

// --- told in passing, when nothing greater is on the screen --------------------------------------------------------------------

bool QuestReactions::MayShow() const {
    auto& screens = *hub.ScreenHandler;
    auto screen = screens.CurrentScreen();
    constexpr ScreenType newsOfHeroes[] = {ScreenType::HeroSummon, ScreenType::HeroEvolveResult, ScreenType::HeroFusionResult};
    // Nothing is shown over the results of a summon, an evolution or a fusion, nor while screens
    // change. Any count other than zero means that the screen is one of the three.
    if (std::ranges::count(newsOfHeroes, screen) || screens.ScreenChangeInProgress()) return false;
    return hub.World.Time.Real >= nextAt && !hub.NotificationHandler->IsTelling();
}

void QuestReactions::Show(const char* kind, const std::string& name, int32_t progress, int32_t goal, bool completed) {
    constexpr double apart = 3;                                             // seconds
    // Set before sending, so that another waiting routine finds MayShow false. A message at 10.0
    // seconds holds the next one back until at least 13.0, even if it is read sooner.
    nextAt = hub.World.Time.Real + apart;
    // Kind and state make up the id: "Achievement" and true give "Achievement.Completed",
    // "DailyQuest" and false give "DailyQuest.Progress".
    NotificationDataId id(Format("{0}.{1}", kind, completed ? "Completed" : "Progress"));
    hub.NotificationHandler->Send(id, {.Variables = {name, progress, goal}});
    hub.MarkerManager->RefreshAllMarkers();
}

Routine QuestReactions::ShowFeat(AchievementDataId id) {
    // Asked anew at each turn of the loop, as the summon or the chest may begin or end during the
    // wait. The chest can be open as a screen or as a window, so both are checked.
    auto isGreater = [this] {
        auto screen = hub.ScreenHandler->CurrentScreen(), window = hub.ScreenHandler->CurrentWindowScreen();
        return hub.MetaClient->SummonClient->ongoingSummon || screen == ScreenType::ChestOpening || window == ScreenType::ChestOpening;
    };
    while (isGreater() || !MayShow()) co_yield Nothing;
    auto* feat = hub.Game.Configs().achievements.Find(id);
    // An id without an entry in the configuration ends the routine silently.
    if (!feat) co_return;
    int32_t progress = hub.Game.Player().GetAchievementProgression(id);
    // The exchange stores the new pair and hands back the old one to compare. If steps 1, 2 and 3
    // all wait, the first routine to get through tells 3, and the others find the same pair and
    // stay silent. Only the last feat is remembered, so another feat in between makes the same
    // pair count as new.
    if (std::exchange(lastFeat, {id, progress}) != std::pair(id, progress)) Show("Achievement", feat->Name(), progress, feat->Goal, progress >= feat->Goal);
}

Routine QuestReactions::ShowQuest(DailyQuestDataId id, bool completed) {
    // Looked up before the wait, unlike in ShowFeat, because the kind of task decides what to wait
    // for. The pointer is used again after the pauses, so the entry must stay where it is.
    auto* quest = hub.Game.Configs().dailyQuests.Find(id);
    if (!quest) co_return;
    // Matters only for quests about entering a dungeon, which would otherwise be told just as the
    // battle loads. Other quests need only MayShow.
    auto isFighting = [this] {
        auto screen = hub.ScreenHandler->CurrentScreen();
        return hub.IsInBattle() || screen == ScreenType::Battle || screen == ScreenType::Loading;
    };
    while ((quest->TaskType == DailyTaskType::EnterDungeon && isFighting()) || !MayShow()) co_yield Nothing;
    auto& rules = *hub.Game.Metagame().DailyQuestEngine;
    int32_t progress = rules.GetDailyQuestProgress(id);
    // The same comparison as in ShowFeat, with a memory of its own, so feats in between do not
    // make a quest repeat itself.
    if (std::exchange(lastQuest, {id, progress}) != std::pair(id, progress))
        Show("DailyQuest", quest->Name(), progress, rules.GetDailyQuestRequirement(*quest), completed);
}

}
