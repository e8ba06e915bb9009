/*
 * Passes sign-in and achievements on to the device plugin and translates between the game's terms
 * and the service's. The result of a sign-in goes to the caller and then to all who listen to
 * SignedIn; a sign-out is also sent to the game as an action. Achievement names are turned into
 * the service's ids through settings before the device sees them.
 */
#include "client/shell/social_wrapper.h"

#include "client/shell/client_handler.h"
#include "client/shell/vx_plugin.h"
#include "core/log.h"
#include "core/setting.h"
#include "engine/game/game.h"
#include "engine/messages/actions.h"

#include <algorithm>

namespace Qor::Client {

SocialWrapper::SocialWrapper(Platform::World& world) : world(world), device(world.The<VxPlugin>()) {}

void SocialWrapper::IsAuthenticated(std::function<void(bool)> answer) { device.IsSignedIn(std::move(answer)); }

void SocialWrapper::Authenticate(bool isImplicit, SignInAnswer answer) {
    // The caller's own answer runs before the signal, so listeners of SignedIn find its work done.
    // The lambda holds this object, which must still live when the device answers in a later
    // frame.
    device.SignIn(isImplicit, [this, answer = std::move(answer)](bool success, const std::string& id, const std::string& name) {
        if (answer) answer(success, id, name);
        SignedIn(success, id, name);
    });
}

void SocialWrapper::SignOut(bool clearAutoLogin) {
    ClientLog.Debug("Signing out of google play");
    device.SignOut(clearAutoLogin);
    if (auto* hub = ClientHandler::Of(world)) hub->Game.SendAction(std::make_shared<Engine::ExternalLogoutAction>());
}

// The service has ids of its own, one setting for each of our names. Empty for all others.
static std::string AchievementKey(const std::string& id) {
    // A name must stand in this list before its setting is looked up: "Chaos01" reads
    // QOR_ACHIEVEMENT_Chaos01.
    static constexpr std::string_view names[] = {"Chaos01", "PowerPlay01", "Trainer01", "Recruiter01",
                                                 "Evolutionist01", "Collector01", "Guardian01"};
    if (std::ranges::count(names, id) > 0) return Setting(("QOR_ACHIEVEMENT_" + id).c_str());
    ClientLog.Debug("<color=green>Social:</color> Unknown Achievement: {0}", id);
    return "";
}

void SocialWrapper::SetAchievementSteps(const std::string& id, int32_t progress, int32_t goal, std::function<void(bool)> answer) {
    auto key = AchievementKey(id);
    // 1 of 1 unlocks, and 3 of 10 sets three steps. 0 of 10 is neither, so nothing is sent for an
    // achievement that has not begun.
    bool isUnlocked = progress == 1 && goal == 1, isOnItsWay = progress > 0 && goal > 1;
    // This refusal is answered at once, within the call, while the device answers in a later
    // frame.
    if (key.empty() || !(isUnlocked || isOnItsWay)) return answer(false);
    if (isUnlocked) {
        ClientLog.Debug("SetAchievementSteps: Unlocking {0}", id);
        return device.Unlock(key, std::move(answer));
    }
    ClientLog.Debug("SetAchievementSteps: Set Progress of {0} to {1}", id, progress);
    device.SetSteps(key, progress, std::move(answer));
}

void SocialWrapper::ShowAchievements() {
    ClientLog.Debug("Showing native achievements UI");
    device.ShowAchievements();
}

}
