/*
 * Opens a door's screen when the list is clicked, provided that the touched door lies below the
 * item nearest the middle and the finger has hardly moved.
 */
#include "client/ui/lists/door_selector.h"

#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/snap_list.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;

void DoorSelector::OnPointerClick(PointerEvent& event) {
    constexpr float steady = 25;                                            // units: farther, the finger has moved the doors
    auto list = Get<SnapList>();
    auto middle = list ? list->NearestItem() : nullptr;
    auto door = TryGetElementAtPosition<MainDoorElement>(World(), event);
    auto* hub = ClientHandler::Of(World());
    if (!hub || !middle || !door || !door->Owner().IsBelow(*middle)) return;
    // The limit grows with the screen's scale: at a scale of 2 it is 50.
    if ((event.Position - event.PressPosition).Length() > steady * World().The<Screen>().Scale()) return;
    hub->ScreenHandler->GoToScreen(door->ScreenType);
}

}
