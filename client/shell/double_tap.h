#pragma once

#include "client/fwd.h"

namespace Qor::Client {

// For buttons that go when they are touched: the second touch of a double tap doesn't mean what comes to light there.
void IgnoreSecondTap(ClientHandler& hub);
// The same for what appears or goes, when a touch is the reason.
void IgnoreSecondTapAfterTouch(ClientHandler& hub);

}
