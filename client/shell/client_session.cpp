/*
 * Builds the parts that outlive a login, runs them with the world's polls, and builds and starts
 * the game of one login on top of them. Each poll ticks the clock first, then serves the network,
 * then saves changed preferences. A session borrows the device's parts by reference, so the device
 * must outlive it. Members are built in the order of the header, and their arguments rely on that:
 * each takes only members declared before it.
 */
#include "client/shell/client_session.h"

#include "core/setting.h"
#include "engine/foundation/overrides.h"
#include "engine/game/game_exts.h"
#include "network/content/content_bundles.h"
#include "platform/storage/files.h"

namespace Qor::Client {

ClientDevice::ClientDevice(std::filesystem::path folder)
    : Storage(folder), Preferences(folder / "preferences"), Billing(folder / "purchases"), Store(World, Billing, Setting("QOR_BILLING_KEY")) {
    Engine::ConfigurationOverride::Load(Platform::ReadFile("content/ConfigurationOverride.json").value_or(""));
    World.Poll.Add(*this, [this] {
        Clock.Tick();
        Network.Poll();
        Preferences.SaveChanges();
    });
    World.Paused.Add(*this, [this](bool) { Clock.Tick(); });                // no frame has counted the pause, and others ask for its length
}

// The store is captured by reference and asked at each call, so the connection sees whether a
// purchase dialog is open now, not at the start.
ClientSession::ClientSession(ClientDevice& device, ClientServices services)
    : Bundles(device.Preferences, device.Storage, services.StorageHub), Downloader(device.World, device.Network, Bundles),
      Assets(device.World, Bundles),
      Connection({.Settings = Network::ServerSettings::FromEnvironment(),
                  .Network = device.Network,
                  .Preferences = device.Preferences,
                  .DataFolder = device.Storage.GetInternalDataPath(),
                  .Clock = device.Clock,
                  .Downloader = Downloader,
                  .PurchaseDialogOpen = [&store = device.Store] { return store.PurchaseDialogOpen(); }}),
      Dispatcher(Connection, Connection.Protocol, device.Clock),
      Game({services.Callbacks, device.Clock, device.Store, Downloader, Assets, Dispatcher}), Messages(Game),
      Handler(device.World, Connection, Game, Messages, services.Hub), world(device.World) {}

// Connecting comes last, so that the game has been started before any reply can reach it.
void ClientSession::Start() {
    Game.Callbacks.GoogleAnalyticsTrack("start");
    Game.Callbacks.TrackFunnelFTUE(Engine::Funnels::FTUE::tv_ftue_start);
    Engine::GameExts::Start(Game);
    Handler.StartConnecting();
}

Routine ClientSession::OpenBundle(std::string name) {
    static constexpr float downloading = 1.0f / 3;                          // of the time
    auto& opened = world.The<Network::ContentBundles>();
    if (opened.IsLoaded(name)) co_return;
    if (!Downloader.IsDownloaded(name)) Downloader.Download(name);
    Progress progress(0);
    while (!Downloader.IsDownloaded(name)) {
        if (!Downloader.IsUnderWay(name)) co_return;                        // the server has none: what is built in must do
        progress.Part = Downloader.DownloadProgress(name) * downloading;
        co_yield progress;
    }
    try {
        for (auto load = opened.Load(name, Bundles.GetDownloadedPath(name)); load.Step();) {
            // With half of the loading done this is 1/3 + 1/2 * 2/3 = 2/3; a half-finished
            // download shows as 1/6.
            progress.Part = downloading + std::get<Progress>(load.Take()).Part * (1 - downloading);
            co_yield progress;
        }
    } catch (...) {
        // The file goes before the error travels on to whoever runs this routine.
        Bundles.DeleteDownloadedAsset(name);                                // the next login fetches it anew
        throw;
    }
}

}
