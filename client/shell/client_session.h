#pragma once

#include "client/shell/connection_handler.h"
#include "client/shell/game_messages.h"
#include "client/store/local_billing.h"
#include "client/store/store.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "network/content/asset_bundle_downloader.h"
#include "network/content/asset_server.h"
#include "platform/storage/device_storage.h"

namespace Qor::Client {

// What a client has from its start to its end, whoever logs in. Everything goes on with the frames of its world.
struct ClientDevice : Platform::Living {
    explicit ClientDevice(std::filesystem::path folder);

    Platform::World World;
    Platform::NetworkAccess Network;
    Platform::DeviceStorage Storage;
    Platform::Preferences Preferences;
    Engine::EpochClock Clock;
    LocalBilling Billing;
    Client::Store Store;
};

// What the client's screens and the device's services do for a session.
struct ClientServices {
    IConnectionHub& Hub;
    Network::IStorageHub& StorageHub;
    Engine::IEngineCallbacks& Callbacks;
};

// The game of one login, with its connection and content. A new login takes a new one.
class ClientSession {
public:
    ClientSession(ClientDevice& device, ClientServices services);
    void Start();                                                           // connects; the game waits for the login
    Routine OpenBundle(std::string name);                                   // downloads it when it is not here yet and the server has it; yields Progress

    Network::AssetBundleStorage Bundles;
    Network::AssetBundleDownloader Downloader;
    Network::AssetServer Assets;
    Network::ServerConnection Connection;
    Network::MessageDispatcher Dispatcher;
    Engine::QorGame Game;
    GameMessages Messages;
    ConnectionHandler Handler;
private:
    Platform::World& world;
};

}
