#pragma once

#include "client/fwd.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Qor::Client {

// Reminders that the device shows while the game is closed.
class LocalNotifications {
public:
    explicit LocalNotifications(ClientHandler& hub) : hub(hub) {}
    void UpdateAll();                                                       // plans them anew; nothing before the game has started

    struct NotificationContent {
        int32_t Id;                                                         // of its kind, for the device
        std::string Title, Body;
        int64_t DelayMs;
        int32_t Prio;
    };
    // What there is to remember, and what the player is told of it: not everything at once.
    static std::vector<NotificationContent> UpdateNotifications(Engine::Metagame& metagame);
    static std::vector<NotificationContent> SchedulePriorityNotifications(const std::vector<NotificationContent>& candidates);
private:
    ClientHandler& hub;
};

}
