/*
 * Runs the connection with the world's polls, passes pauses and changes of focus on to it, and
 * decides how a lost connection comes back. The pause and focus methods leave a time stamp, which
 * RestartGame reads to choose between a silent retry and a dialog. What the server reports at
 * login, at a reconnect or as its time goes on to the game.
 */
#include "client/shell/connection_handler.h"

#include "core/log.h"
#include "engine/config/notification_data.h"
#include "engine/game/game.h"

#include <utility>

namespace Qor::Client {

static constexpr int64_t SilentReconnectMilliseconds = 10'000, LongestFrameMilliseconds = 5000;

ConnectionHandler::ConnectionHandler(Platform::World& world, Network::ServerConnection& connection, Engine::QorGame& game,
                                     Network::IMessageReceiver& messages, IConnectionHub& hub)
    : connection(connection), game(game), messages(messages), hub(hub) {
    world.Poll.Add(*this, [this] { Update(); });
    world.Paused.Add(*this, [this](bool paused) { OnApplicationPause(paused); });
    world.Focused.Add(*this, [this](bool focused) { OnApplicationFocus(focused); });
}

// Nobody tells of a machine that has slept: no frame has come for long.
void ConnectionHandler::Update() {
    int64_t now = connection.Milliseconds(), last = std::exchange(lastUpdateTime, now);
    // Polls at 1000 and 7000 are 6000 apart, which counts as a return from a pause; exactly 5000
    // doesn't. The first poll has no predecessor and is left out by the test for 0. This stands
    // before the connection's own update, so that it knows of the sleep by then.
    if (last && now - last > LongestFrameMilliseconds) OnApplicationPause(false);
    connection.Update();
}

void ConnectionHandler::OnApplicationPause(bool paused) {
    // Stamped on the return, since a long pause would otherwise have used up the time for a silent
    // retry.
    if (!paused) lastPauseTime = connection.Milliseconds();
    connection.OnApplicationPause(paused);
}

void ConnectionHandler::OnApplicationFocus(bool focused) {
    if (!focused) lastPauseTime = connection.Milliseconds();
    connection.OnApplicationFocus(focused);
}

void ConnectionHandler::RestartGame(const Network::ConnectionNotice& notice) {
    auto sincePause = connection.Milliseconds() - lastPauseTime.value_or(0);
    // Back at 20,000 and cut off at 25,000 makes 5000, so it reconnects silently; cut off at
    // 30,000 it shows the dialog.
    if (lastPauseTime && !notice.ForceDialog && sincePause < SilentReconnectMilliseconds) {
        NetworkLog.Debug("Application was just paused ({0}s since), auto-reconnect", double(sincePause) / 1000);
        // One stamp is good for one silent retry; the next loss without a new stamp brings the
        // dialog.
        lastPauseTime.reset();
        return RetryConnection();
    }
    // The call runs when the dialog is answered. The notice may be gone by then, so the address is
    // copied.
    hub.SendReconnectNotification(notice.Title, notice.Message, notice.Button, [self = Platform::Ref(*this), url = notice.Url] {
        if (!url.empty()) self->OpenUrl(url);
        self->RetryConnection();
    });
}

void ConnectionHandler::StopGame(const Network::ConnectionNotice& notice, bool resetImmediately) {
    if (resetImmediately) return hub.ResetClient();
    hub.SendStopNotification(notice.Title, notice.Message, notice.Button, [&hub = hub] { hub.ResetClient(); });
}

void ConnectionHandler::OnServerTime(int64_t time) { game.ServerTime(time); }

void ConnectionHandler::OnAuthenticated(std::shared_ptr<Pb::Messages::S2C_Authenticated> reply,
                                        std::shared_ptr<Pb::Config::GameConfig> config, std::shared_ptr<Pb::Config::L10N> texts) {
    hub.UpdateLoadMessage("Server Authenticated", -1);
    game.ServerAuthenticated(std::move(reply), std::move(config), std::move(texts));
}

void ConnectionHandler::OnReconnected(std::shared_ptr<Pb::Messages::S2C_Reconnected> reply) { game.ServerReconnected(std::move(reply)); }

std::optional<Network::ConnectionNotice> ConnectionHandler::TryGetNotice(const std::string& id) const {
    auto own = game.IsLoggedIn() ? game.TryGetNotificationData(Engine::NotificationDataId(id)) : nullptr;
    if (!own) return std::nullopt;
    return Network::ConnectionNotice{own->Title(), own->Description(), own->YesLabel(), "", true};
}

}
