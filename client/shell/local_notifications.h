#pragma once

#include "client/fwd.h"

namespace Qor::Client {

// Reminders that the device shows while the game is closed.
class LocalNotifications {
public:
    explicit LocalNotifications(ClientHandler& hub) : hub(hub) {}
    void UpdateAll();                                                       // plans them anew; nothing before the game has started
private:
    [[maybe_unused]] ClientHandler& hub;
};

}
