/*
 * Keeps one device and its world for the whole run, and builds everything that belongs to a login
 * anew whenever a reset has been asked for. Frame carries out the reset, moves the world on, and
 * then turns a failure kept by the hub into a dialog. The connection and the hub call back into
 * GameClient for their dialogs, which all end in SendUrgent. Frame must have run once before
 * Close, Leave, Hub or any dialog, since they use the login without a test.
 */
#include "client/game/game_client.h"

#include "client/game/types.h"
#include "client/reactions/screen_callbacks.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/alerts.h"
#include "client/shell/client_handler.h"
#include "client/shell/display_limit.h"
#include "client/shell/loading_bar.h"
#include "client/shell/network_connectivity.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/share.h"
#include "client/store/purchase_dialog.h"
#include "core/log.h"
#include "engine/config/notification_data.h"
#include "engine/foundation/get_text.h"
#include "network/session/device_information.h"
#include "platform/content/content.h"
#include "platform/draw/picture_store.h"
#include "platform/ui/screen.h"
#include "platform/ui/ui.h"

namespace Qor::Client {

using namespace Engine;

// The calls stand in the order of the buttons: a single one for Ok, yes before no for YesNo.
static NotificationData Question(const char* id, NotificationType type, const std::string& title, const std::string& description,
                                 std::vector<std::function<void()>> calls) {
    NotificationData data(title, description, NotificationPosition::Middle, type, std::move(calls));
    data.Id = NotificationDataId(id);
    data.NotificationHide = NotificationHideSetting::Both;
    data.DialogLayer = true;
    data.FormatedDescription = description;
    return data;
}

// The template gives the look and is shared; the id tells the notices apart, so that
// "ServerSilence" isn't found when somebody looks for "Reconnect".
static NotificationData AboutTheLine(const char* id, const std::string& title, const std::string& description, const std::string& button,
                                     std::function<void()> call) {
    auto data = Question(id, NotificationType::Ok, title, description, {std::move(call)});
    data.HasCustomTemplate = true;
    data.CustomTemplateId = "Reconnect";
    data.SetYesLabel(button);
    return data;
}

// The order of the members matters: Session is given Callbacks, and Hub is given Session.Game, so
// each must be built before the next and goes after it.
struct GameClient::Login {
    // The lambdas keep this, so a Login must stay at its address. GameClient::login is still null
    // while this runs: nothing here may send a notice at once, only later through a call.
    explicit Login(GameClient& client)
        : Callbacks(client.Device), Session(client.Device, {client, client, Callbacks}),
          Hub({client.Device.World, Session.Game, client.Device.Preferences, client.Device.Network}) {
        Callbacks.Hub = &Hub;
        Hub.RetryConnection = [this, &client] {
            auto notice = Network::InvalidContent();
            client.SendReconnectNotification(notice.Title, notice.Message, notice.Button, [this] { Session.Handler.RetryConnection(); });
        };
        // ResetClient only sets a flag, so the hub isn't destroyed in the middle of its own call.
        Hub.RestartGame = [&client] { client.ResetClient(); };
        Hub.LoseConnection = [this] { Session.Connection.Disconnect({"Cheat", "Disconnected from cheat", "Ok", ""}); };
        Hub.ActionBlocker->OnPatienceEnds = [this, &client] {
            if (Hub.NotificationHandler->TryGetNotification(NotificationDataId("Reconnect"))) return;          // the player knows
            Silence = client.SendUrgent(AboutTheLine("ServerSilence", GetText::NetworkErrorTitle, GetText::NetworkErrorTimeout, GetText::ButtonReconnect,
                                                     [&client] { client.ResetClient(); }));
        };
        Hub.IdentifyPlayer = [this](auto& id, auto& name) { Callbacks.Analytics.Initialize(id, name); };
        Hub.UI.InChildren<NetworkConnectivity>()->Watch(Session.Connection);
        Hub.OpenBundle = [this](std::string bundle) { return Session.OpenBundle(std::move(bundle)); };
        ShowAlertsOn(Hub.UrgentCanvas);
        AskForPurchasesOn(Hub.UrgentCanvas, client.Device.Billing);
    }
    ScreenCallbacks Callbacks;
    ClientSession Session;
    ClientHandler Hub;
    Platform::Ref<Notification> Silence;                                    // told while an answer stays out
};

GameClient::GameClient(std::filesystem::path folder) : Device(std::move(folder)) {
    Platform::AddInterface(Device.World);
    RegisterClientTypes(Device.World);
    // Looked for in the working directory, not in the folder given to the constructor.
    if (!std::filesystem::exists("content")) throw std::runtime_error("Start the game with its ./run: there is no folder \"content\" here.");
    Device.World.The<Platform::Content>().AddFolder("content");
    Device.World.The<PowerManager>();
    Device.World.The<Share>().Folder = Device.Storage.GetInternalDataPath();
}
// Stands here because unique_ptr needs the whole of Login to delete it, and the header only
// declares it.
GameClient::~GameClient() = default;

void GameClient::Frame(double seconds) {
    // The flag starts as true, so the first frame logs in. It is cleared before the work, so a
    // reset asked for during it is kept for the next frame.
    if (std::exchange(resets, false)) {
        auto referer = login ? login->Hub.RefererId : "";                   // not followed yet: the game had not begun
        // The old login goes before the new one is made; a plain assignment would build the second
        // while the first still used the same world.
        login.reset();
        failure.clear();
        login = std::make_unique<Login>(*this);
        login->Hub.RefererId = std::move(referer);
        login->Hub.LoadingBar->Message("Connecting to the server ...");
        login->Session.Start();
    }
    Device.World.Frame(seconds);
    // A reset asked for during the world's frame hasn't touched login yet, so it can still be used
    // here.
    if (login->Silence && !login->Hub.ActionBlocker->IsOn()) login->Silence->Hide(true);
    TellFailure();
}

// The failure text stays until the next login is built, which the button of the dialog asks for.
// What isn't a std::exception passes on to the caller of Frame.
void GameClient::TellFailure() {
    try {
        login->Hub.ThrowFailure();
    } catch (const std::exception& error) {
        failure = error.what();
        ClientLog.Exception(error);
        StopGame("The game can't go on", failure, GetText::ButtonRetry);
    }
}

// There must be at least one name, as the first is read without a test.
void GameClient::MeasureDisplay(const std::vector<std::string>& graphics) {
    ClientLog.Debug("Device model: {0}", Network::DeviceInformation::DeviceModel());
    for (auto& name : graphics) ClientLog.Debug("Graphics device: {0}", name);
    Device.World.The<Platform::PictureStore>().Detail = PictureDetail(Network::DeviceInformation::SystemMemorySize());
    RecordResolution(Device.Preferences, graphics.front(), Device.World.The<Platform::Screen>().Pixels());
}

void GameClient::Close() {
    auto& meta = login->Hub.MetaClient;
    // Without the settings there is nobody to ask the player, so the game quits directly.
    meta && meta->SettingsClient ? meta->SettingsClient->CloseGame() : login->Callbacks.QuitApplication();
}
void GameClient::Leave() { login->Session.Connection.OnApplicationQuit(); }
bool GameClient::Quits() const { return login && login->Callbacks.Quits; }
bool GameClient::ServerKnows() const { return login && login->Session.Connection.HasAllAcknowledged(); }
// The reference ends with its login: fetch it again after each frame instead of keeping it.
ClientHandler& GameClient::Hub() const { return login->Hub; }

// --- what the connection asks ---

// Above what takes all touches, as the player may be waiting for an answer.
Platform::Ref<Notification> GameClient::SendUrgent(NotificationData data) {
    auto notice = login->Hub.NotificationHandler->Send(std::move(data));
    notice->Owner().SetParent(login->Hub.UrgentCanvas);
    return notice;
}

// Shows its texts as they come, whereas SendStopNotification passes them through GetLocalization
// first.
void GameClient::SendReconnectNotification(const std::string& title, const std::string& description, const std::string& button, Call call) {
    SendUrgent(AboutTheLine("Reconnect", title, description, button, std::move(call)));
}

void GameClient::SendStopNotification(const std::string& title, const std::string& description, const std::string& button, Call call) {
    auto data = Question("StopGame", NotificationType::Ok, GetLocalization(title), GetLocalization(description), {std::move(call)});
    data.HasCustomTemplate = true;
    data.SetYesLabel(GetLocalization(button));
    SendUrgent(std::move(data));
}

void GameClient::SendPermissionNotification(const std::string& title, const std::string& description, const std::string& yes,
                                            const std::string& no, Call onYes, Call onNo) {
    auto data = Question("AskForExternalStoragePermission", NotificationType::YesNo, title, description, {std::move(onYes), std::move(onNo)});
    data.SetYesLabel(yes);
    data.SetNoLabel(no);
    SendUrgent(std::move(data));
}

void GameClient::StopGame(const std::string& title, const std::string& message, const std::string& button) {
    // Holds the GameClient, which outlives every login; the new one is built in the next Frame,
    // not within the click.
    SendStopNotification(title, message, button, [this] { ResetClient(); });
}

void GameClient::UpdateLoadMessage(const std::string& message, float percentage) {
    // A negative percentage counts as none: -1 becomes 0, while 0.4 stays. Nothing is cut off at
    // the top here.
    login->Hub.LoadingBar->Message(message, std::max(percentage, 0.0f));
}

}
