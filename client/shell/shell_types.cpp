#include "client/shell/shell_types.h"

#include "client/shell/loading_bar.h"
#include "client/shell/network_connectivity.h"
#include "client/shell/notification.h"
#include "client/shell/object_cache.h"
#include "client/shell/ui_overlay.h"
#include "client/shell/ui_screen.h"

namespace Qor::Client {

void RegisterShellTypes(Platform::Types& t) {
    t.Add<ObjectCacheInstance>("ObjectCacheInstance");
    t.Add<NetworkConnectivity>("NetworkConnectivity")
        .Field("Icon", &NetworkConnectivity::Icon)
        .Field("ActionBlocker", &NetworkConnectivity::ActionBlocker)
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
        .Field("Manual", &UIOverlay::Manual);
    t.Add<UIOverlayItem>("UIOverlayItem").Field("DisableScreenTypes", &UIOverlayItem::DisableScreenTypes);
    t.Add<Notification>("Notification").Field("HideOnBackgroundClick", &Notification::HideOnBackgroundClick);
    Notification::RegisterTypes(t);
    LoadingBar::RegisterTypes(t);
}

}
