#pragma once

namespace Qor::Platform { class World; }

namespace Qor::Client {

// Tells the server where it can reach this device while the game is closed, world.The<RemoteNotifications>().
class RemoteNotifications {
public:
    explicit RemoteNotifications(Platform::World& world) : world(world) {}
    void Initialize();                                                      // once for each login
private:
    void Ask();
    Platform::World& world;
    bool isWaiting = false;
};

}
