#include "client/shell/client_session.h"

#include "core/setting.h"
#include "engine/foundation/overrides.h"
#include "engine/game/game_exts.h"
#include "platform/storage/files.h"

namespace Qor::Client {

ClientDevice::ClientDevice(std::filesystem::path folder)
    : Storage(folder), Preferences(folder / "preferences"), Billing(folder / "purchases"), Store(World, Billing, Setting("QOR_BILLING_KEY")) {
    Engine::ConfigurationOverride::Load(Platform::ReadFile("content/ConfigurationOverride.json").value_or(""));
    World.Poll.Add(*this, [this] {
        Clock.Tick();
        Network.Poll();
    });
}

ClientSession::ClientSession(ClientDevice& device, ClientServices services)
    : Bundles(device.Preferences, device.Storage, services.StorageHub), Downloader(device.World, device.Network, Bundles),
      Assets(device.World, Bundles),
      Connection({.Settings = Network::ServerSettings::FromEnvironment(),
                  .Network = device.Network,
                  .Preferences = device.Preferences,
                  .DataFolder = device.Storage.GetInternalDataPath(),
                  .Clock = device.Clock,
                  .Store = device.Store,
                  .Downloader = Downloader}),
      Dispatcher(Connection, Connection.Protocol, device.Clock),
      Game({services.Callbacks, device.Clock, device.Store, Downloader, Assets, Dispatcher}), Messages(Game),
      Handler(device.World, Connection, Game, Messages, services.Hub) {}

void ClientSession::Start() {
    Game.Callbacks.GoogleAnalyticsTrack("start");
    Game.Callbacks.TrackFunnelFTUE(Engine::Funnels::FTUE::tv_ftue_start);
    Engine::GameExts::Start(Game);
    Handler.StartConnecting();
}

}
