/*
 * Runs a client session frame by frame and lets an automatic player answer its events. Each frame
 * first carries out a pending reset, then moves the world, empties the event queue and decides
 * whether to go on. Questions about the connection end up in Stop, which ends the run for good.
 */
#include "tests/support/headless_client.h"

#include "client/reactions/quest_reactions.h"
#include "engine/messages/game_events.h"
#include "platform/ui/native_alert_dialog.h"

namespace Qor::Client {

using namespace Engine;

HeadlessClient::HeadlessClient(std::filesystem::path folder, std::function<void(const std::string&)> tell, PlayStyle style)
    : Device(std::move(folder)), tell(std::move(tell)), style(std::move(style)) {
    Device.World.The<Platform::NativeAlertDialog>().ShowWith([this](auto& alert, auto) { Stop(alert.message); });
    // Only sets the flag: the first Frame starts the session, and until then there is none.
    ResetClient();
}

void HeadlessClient::StartSession() {
    // The session was given the callbacks, so it has to end before they are replaced.
    Session.reset();
    Callbacks.emplace(Device);
    Session.emplace(Device, ClientServices{*this, *this, *Callbacks});
    player.emplace(Session->Game, style);
    Session->Start();
}

bool HeadlessClient::Frame(double seconds) {
    constexpr int32_t patience = 30;                                        // frames without news, then the player does something
    constexpr double longestWait = 30;
    // A reset waits for the next frame because it may be asked for from within the session that it
    // destroys. The flag is cleared first, so a request made during the start isn't lost.
    if (std::exchange(resets, false)) StartSession();
    Device.World.Frame(seconds);
    while (auto event = Session->Game.PollEvent()) {
        Handle(*event);
        quietFrames = 0;
    }
    // Asks whether there is a result, not whether it is a victory: a lost dungeon ends the run
    // too.
    if (won) {
        if (Session->Connection.HasAllAcknowledged()) return false;
        if ((waited += seconds) > longestWait) Stop("The server does not acknowledge the result.");
        return !stopped;
    }
    bool isFree = Session->Game.IsLoggedIn() && !Session->Game.BattleEngine();
    // Quiet frames count only outside battles; without any event the player acts at the 30th, the
    // 60th and so on.
    if (isFree && ++quietFrames % patience == 0) player->Next();
    return !stopped;
}

void HeadlessClient::Handle(const GameEvent& event) {
    tell(event.ToString());
    if (auto* step = dynamic_cast<const AchievementProgressionEvent*>(&event)) CountStep(Session->Game, *step);
    player->Answer(event);
    if (auto* finished = dynamic_cast<const BaseDungeonFinishedEvent*>(&event)) won = finished->Won;
}

// --- questions that nobody is there to answer ---

void HeadlessClient::Stop(const std::string& why) {
    tell(why);
    stopped = true;
}

void HeadlessClient::SendReconnectNotification(const std::string&, const std::string& description, const std::string&,
                                               std::function<void()>) { Stop(description); }
void HeadlessClient::SendStopNotification(const std::string&, const std::string& description, const std::string&, std::function<void()>) { Stop(description); }
// Agrees at once, within the call, so the asking code must be ready for that.
void HeadlessClient::SendPermissionNotification(const std::string&, const std::string&, const std::string&, const std::string&, std::function<void()> onYes,
                                                std::function<void()>) { onYes(); }
void HeadlessClient::StopGame(const std::string&, const std::string& message, const std::string&) { Stop(message); }
void HeadlessClient::UpdateLoadMessage(const std::string& message, float) { tell(message); }

}
