/*
 * Finds the one button that the back key presses. Buttons register with a priority, and PressBest
 * picks the highest usable one, within an object or anywhere. Press asks from the front to the
 * back: urgent dialogs, waiting, info, notifications, window, main menu, and then the rest. The
 * first of these that applies ends the search, so the order of the checks decides what the key may
 * reach.
 */
#include "client/shell/back_keys.h"

#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/visuals/info_client.h"
#include "core/log.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;

void BackKeys::Add(Platform::Button& button, int32_t priority) {
    // Buttons die with their screens and dialogs; their empty entries are dropped here, at the
    // next registration.
    std::erase_if(buttons, [](auto& entry) { return !entry.Button; });
    for (auto& entry : buttons)
        if (entry.Button == &button) {
            entry.Priority = priority;
            return;
        }
    buttons.push_back({button, priority});
}

void BackKeys::LetRead(Platform::Object& news) {
    constexpr double readingTime = 0.25;                                    // seconds, as for a touch
    unread = {news, hub.World.Time.Unscaled + readingTime};
}

bool BackKeys::PressBest(const Platform::Object* inside) {
    const Entry* best = nullptr;
    std::string equals;
    for (auto& entry : buttons) {
        if (!entry.Button || !entry.Button->ActiveAndEnabled() || !entry.Button->IsInteractable()) continue;
        if (inside && !entry.Button->Owner().IsBelow(*inside)) continue;
        // Notes ties for the log: with priorities 5, 5 and 9 the second 5 is noted, and the 9 then
        // clears the note.
        if (best && entry.Priority == best->Priority) equals += "\n" + entry.Button->Owner().Path();
        if (best && entry.Priority <= best->Priority) continue;
        best = &entry;
        equals.clear();
    }
    if (!best) return false;
    if (!equals.empty()) ClientLog.Debug("ugh, too many back actions for prio {0}: \n{1}{2}", best->Priority, best->Button->Owner().Path(), equals);
    // True without a click: the key is used up, and the caller doesn't look for another button.
    if (unread.News && best->Button->Owner().IsBelow(*unread.News) && hub.World.Time.Unscaled < unread.Until) return true;
    auto button = best->Button;                                             // its click may add others
    button->Click();
    return true;
}

void BackKeys::Press() {
    // Anything on the urgent canvas ends the press here, even without a usable button.
    if (PressBest(&hub.UrgentCanvas) || hub.UrgentCanvas.ChildCount() > 0) return;         // a lost line is told above all else
    auto& screens = *hub.ScreenHandler;
    if (hub.ActionBlocker->IsOn() || screens.IsOverlayShown(OverlayTypes::PurchaseInProgress)) return;     // no touch gets through either
    if (hub.InfoClient->IsOpen()) return hub.InfoClient->CloseCurrentInfo();
    if (hub.NotificationHandler->IsAsking()) {                              // whatever lies below has to wait
        if (!PressBest(&hub.DialogCanvas)) PressBest(hub.UI.Search("LowNotifications").Get());
        return;
    }
    if (pauses.Any() || screens.ScreenChangeInProgress()) return;           // a window would not close, and its button acts all the same
    if (screens.IsOverlayShown(OverlayTypes::Loading)) return;              // a battle begins as soon as the server answers
    if (auto window = screens.CurrentWindowScreen(); window != ScreenType::None) {
        // A window without a usable button is closed directly, except for PlayerCreation, which
        // stays.
        if (PressBest(&screens.Screen(window).Owner()) || window == ScreenType::PlayerCreation) return;
        screens.DisableWindow();
        return;
    }
    if (screens.CurrentScreen() == ScreenType::MainMenuNavigation && GoHome()) return;
    PressBest(nullptr);
}

}
