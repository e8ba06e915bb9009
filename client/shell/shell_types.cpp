/*
 * Makes the shell's components known to the type registry, so that content can create them by
 * name, fill their fields and call into the screen handler. Fields are bound by member pointer,
 * calls by a name and a function. It has to run before content that uses these names is read.
 */
#include "client/shell/shell_types.h"

#include "client/shell/client_handler.h"
#include "client/shell/network_connectivity.h"
#include "client/shell/notification.h"
#include "client/shell/screen_handler.h"
#include "client/shell/share.h"
#include "client/shell/ui_overlay.h"
#include "client/shell/ui_screen.h"

namespace Qor::Client {

using Engine::ScreenType;

// For clips: "GoToScreen Shop".
static void AddScreenCall(Platform::Types& t, const char* name, void (*call)(ScreenHandler&, ScreenType)) {
    // Works in two stages. The outer function checks and parses the arguments, and the function it
    // returns keeps the parsed screen type for the object that it is called with. "GoToScreen
    // Shop" thus arrives here as the one argument "Shop"; none or two of them throw.
    t.AddCall(name, [call](const Platform::Strings& arguments) {
        if (arguments.size() != 1) throw std::invalid_argument("One screen is expected.");
        return [call, type = ParseMember<ScreenType>(arguments[0])](Platform::Object& object) {
            // The handler is looked up at each call through the object's own world. In a world
            // without a client handler the call does nothing.
            if (auto* hub = ClientHandler::Of(object.World())) call(*hub->ScreenHandler, type);
        };
    });
}

void RegisterShellTypes(Platform::Types& t) {
    // The strings are what content refers to. A member may be renamed in C++ as long as its string
    // stays.
    t.Add<NetworkConnectivity>("NetworkConnectivity")
        .Field("Icon", &NetworkConnectivity::Icon)
        .Field("MinAlpha", &NetworkConnectivity::MinAlpha);
    t.Add<UIScreen>("UIScreen")
        .Field("ScreenType", &UIScreen::ScreenType)
        .Field("DisableScreenTypes", &UIScreen::DisableScreenTypes)
        .Field("Overlay", &UIScreen::Overlay)
        .Field("UseOverlays", &UIScreen::UseOverlays)
        .Field("IsWindow", &UIScreen::IsWindow)
        .Field("ActAsOverlay", &UIScreen::ActAsOverlay)
        .Field("KeepOnExit", &UIScreen::KeepOnExit)
        .Field("SupportTallScreen", &UIScreen::SupportTallScreen);
    t.Add<UIOverlay>("UIOverlay")
        .Field("OverlayType", &UIOverlay::OverlayType)
        .Field("Interactable", &UIOverlay::Interactable)
        .Field("Manual", &UIOverlay::Manual)
        .Field("SupportTallScreen", &UIOverlay::SupportTallScreen);
    t.Add<UIOverlayItem>("UIOverlayItem").Field("DisableScreenTypes", &UIOverlayItem::DisableScreenTypes);
    t.Add<Notification>("Notification").Field("HideOnBackgroundClick", &Notification::HideOnBackgroundClick);
    t.Add<NoteRoom>("NoteRoom");
    // These lambdas capture nothing, which lets them turn into the plain function pointer that
    // AddScreenCall takes.
    AddScreenCall(t, "GoToScreen", [](ScreenHandler& screens, ScreenType type) { screens.GoToScreen(type); });
    AddScreenCall(t, "DisableScreen", [](ScreenHandler& screens, ScreenType type) { screens.DisableScreen(type); });
    t.Add<ScreenCapture>("ScreenCapture").Call("Share", &ScreenCapture::Share);
}

}
