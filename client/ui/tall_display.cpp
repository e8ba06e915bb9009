/*
 * Judges a display by its pixels: 1000 by 2000 is just tall, 1000 by 1999 is not.
 */
#include "client/ui/tall_display.h"

#include "platform/ui/screen.h"

namespace Qor::Client {

using Platform::Screen;

bool IsTall(Platform::World& world) {
    auto pixels = world.The<Screen>().Pixels();
    return pixels.Y >= pixels.X * 2;
}

float TallMargin(Platform::World& world) { return IsTall(world) ? Screen::TallScreenSafeMargin * world.The<Screen>().CanvasSize().Y : 0; }

}
