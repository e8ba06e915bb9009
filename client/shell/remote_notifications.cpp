#include "client/shell/remote_notifications.h"

#include "client/shell/client_handler.h"
#include "client/shell/vx_plugin.h"
#include "engine/game/game.h"
#include "engine/messages/actions.h"

namespace Qor::Client {

void RemoteNotifications::Initialize() {
    if (!std::exchange(isWaiting, true)) Ask();                             // an answer serves whoever is logged in by then
}

void RemoteNotifications::Ask() {
    world.The<VxPlugin>().GetToken([this](const std::string& token) {
        if (token.empty()) return Ask();                                    // in the next frame
        isWaiting = false;
        auto* hub = ClientHandler::Of(world);
        if (!hub || !hub->IsRunning) return;                                // the next login asks again
        auto action = std::make_shared<Engine::RegisterForGooglePushNotificationsAction>();
        action->DeviceToken = token;
        hub->Game.SendAction(std::move(action));
    });
}

}
