#include "platform/ui/native_alert_dialog.h"

#include "core/log.h"
#include "platform/scene/signal.h"

namespace Qor::Platform {

void NativeAlertDialog::ShowAlert(std::string title, std::string message, std::string button, std::function<void()> onAlertDismiss) {
    AlertRequest request{std::move(title), std::move(message), std::move(button), std::move(onAlertDismiss)};
    if (openAlert)
        pendingAlerts.push_back(std::move(request));
    else
        ShowAlert(std::move(request));
}

void NativeAlertDialog::ShowAlert(AlertRequest request) {
    if (openAlert) return ClientLog.Error("Tried to show alert, but another alert was already open!");
    openAlert = std::move(request);
    ShowOpenAlert();
}

void NativeAlertDialog::ShowOpenAlert() {
    if (show)
        show(*openAlert, [this] { InvokeAndResetDismissAction(); });
    else
        ClientLog.Error("Nobody shows the alert: {0}: {1}", openAlert->title, openAlert->message);
}

// What showed the open one may be gone, with the scene in which it stood.
void NativeAlertDialog::ShowWith(Show newShow) {
    show = std::move(newShow);
    if (openAlert) ShowOpenAlert();
}

// The alert counts as open until its action has ended, so one that the action asks for waits behind the others.
void NativeAlertDialog::InvokeAndResetDismissAction() {
    if (!openAlert) return;                                                 // its button was pressed twice
    try {
        if (auto action = std::exchange(openAlert->dismissAction, {})) action();
    } catch (...) {
        LogCaught("The action of an alert");
    }
    openAlert = {};
    if (pendingAlerts.empty()) return;
    AlertRequest next = std::move(pendingAlerts.front());
    pendingAlerts.pop_front();
    ShowAlert(std::move(next));
}

}
