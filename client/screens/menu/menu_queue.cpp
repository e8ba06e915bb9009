/*
 * Keeps what wants to open by itself waiting until the menu is free, then shows one after the
 * other. Add fills the list and starts a single routine, ShowAll, which looks again at each step
 * and ends once the list is empty; the next Add then starts it anew.
 */
#include "client/screens/menu/menu_queue.h"

#include "client/screens/heroes/party_editor.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "engine/player/player.h"

namespace Qor::Client {

using namespace Engine;

MenuQueue::MenuQueue(MetaClient& client) : ClientBase(client) {}
MenuQueue::~MenuQueue() = default;

void MenuQueue::Add(int32_t page, std::string name, Routine show) {
    // Must come before the start: a started routine runs its first step at once, and on an empty
    // list ShowAll would end there.
    waiting.push_back({page, std::move(name), std::move(show)});
    if (!running) running = hub.Start("Menu queue", ShowAll());
}

bool MenuQueue::IsFree() const {
    if (!hub.IsRunning || !hub.EventPump->HasCaughtUp() || hub.IsInBattle() || hub.ActionBlocker->IsOn()) return false;     // more may come
    return screens.CurrentScreen() == ScreenType::MainMenuNavigation && screens.CurrentWindowScreen() == ScreenType::None &&
           !screens.ScreenChangeInProgress() && hub.NotificationHandler->ActiveCount() == 0 && !hub.NotificationHandler->IsPaused() &&
           meta.TutorialClient->CurrentTutorialSlideId().IsEmpty() && !meta.TutorialClient->IsSlideWaiting() &&
           !meta.PartyEditor->EditingParty() &&                             // it would be left half changed
           !meta.DungeonReward->IsLeaving() &&                              // its chest would fly over it
           player.GetTutorialStage() == TutorialStage::Finished;
}

Routine MenuQueue::ShowAll() {
    while (!waiting.empty()) {
        // Stands at the head of the loop so that each continue below also waits a step; without it
        // a busy menu would keep the loop spinning forever.
        co_yield Nothing;
        if (!IsFree()) continue;
        int32_t page = meta.Navigation->CurrentTab();
        // The first fitting entry wins. One meant for another page keeps its place and does not
        // hold up those behind it.
        auto found = std::ranges::find_if(waiting, [&](auto& entry) { return entry.Page == MainMenuPage::Any || entry.Page == page; });
        if (found == waiting.end()) continue;
        auto next = std::move(*found);
        waiting.erase(found);                                               // its first step runs at once, and may add others
        auto show = hub.Start(next.Name, std::move(next.Show));
        // Waits until this one has ended, then asks IsFree again before the next.
        co_yield show.Wait();
    }
}

}
