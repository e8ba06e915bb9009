#pragma once

#include <functional>
#include <list>
#include <optional>
#include <string>

namespace Qor::Platform {

class World;

// Alerts with one button that need neither screens nor configuration: one at a time, the others wait for their turn.
class NativeAlertDialog {
public:
    struct AlertRequest {
        std::string title, message, button;
        std::function<void()> dismissAction;                                // may be absent
    };
    explicit NativeAlertDialog(World&) {}
    // How the device does it. It calls dismissed later, never at once: whoever asked may end with it.
    using Show = std::function<void(const AlertRequest& alert, std::function<void()> dismissed)>;
    void ShowWith(Show newShow);                                            // from now on, and the one that is open once more
    void ShowAlert(std::string title, std::string message, std::string button, std::function<void()> onAlertDismiss = {});
private:
    void ShowAlert(AlertRequest request);
    void InvokeAndResetDismissAction();
    void ShowOpenAlert();
    Show show;
    std::optional<AlertRequest> openAlert;
    std::list<AlertRequest> pendingAlerts;
};

}
