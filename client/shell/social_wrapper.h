#pragma once

#include "engine/foundation/enums.h"
#include "platform/scene/signal.h"

#include <functional>
#include <string>

namespace Qor::Platform { class World; }

namespace Qor::Client {

class VxPlugin;

// The account and the achievements that the player has with the device's games service, world.The<SocialWrapper>().
class SocialWrapper {
public:
    explicit SocialWrapper(Platform::World& world);
    static constexpr auto Service = Engine::ExternalAuthService::GooglePlay;

    using SignInAnswer = std::function<void(bool success, std::string id, std::string name)>;
    void IsAuthenticated(std::function<void(bool)> answer);
    void Authenticate(bool isImplicit, SignInAnswer answer);                // implicit: without asking the player
    void SignOut(bool clearAutoLogin);
    Platform::Signal<bool, std::string, std::string> SignedIn;              // the result of each Authenticate

    void SetAchievementSteps(const std::string& id, int32_t progress, int32_t goal, std::function<void(bool)> answer);
    void ShowAchievements();
private:
    Platform::World& world;
    VxPlugin& device;
};

}
