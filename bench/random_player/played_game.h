#pragma once

#include "client/shell/game_messages.h"
#include "engine/messages/battle_events.h"
#include "engine/rules/heroes/sacrifices.h"
#include "sandbox/neighbours.h"
#include "tests/support/test_game.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// The rules data of the small game, and the clock that all its logins share.
struct SmallGame {
    SmallGame();
    std::shared_ptr<Qor::Pb::Config::GameConfig> Config;
    std::shared_ptr<Qor::Pb::Config::L10N> Texts;
    TestClock Clock;
};

// What the server keeps of a player between two logins.
struct Account {
    std::string State;
    Qor::Sandbox::Neighbours Others;
    Account Copy() const { return {State, Others.Copy()}; }
};

// One login to the small game with its server, as a client without screens sees it. The player's moves, and his answers to
// dialogs, are made from outside.
class PlayedGame {
public:
    PlayedGame(SmallGame& game, Account account);
    ~PlayedGame();

    void Settle(bool withAnswers = true);             // until nothing more happens by itself
    void Tell(const Qor::Sandbox::Answers& messages); // from the server
    void Forget();                                    // the requests that were sent
    bool IsAtRest() const;                            // nothing is open, nobody waits for anything

    struct Dialog {
        std::string Name;
        std::vector<std::function<void()>> Calls; // its buttons
    };
    std::vector<Dialog> Dialogs;
    std::function<void(const Qor::Engine::GameEvent&)> OnEvent = [](auto&) {};
    std::shared_ptr<Qor::Engine::PlayerActionEvent> Asked; // for a move in the battle; null while nobody is
    bool IsDeparting = false;                              // has waved a reminder away, which counts until he enters
    Account Server;
    SentRequests Requests;
    struct ClientCallbacks : TestCallbacks {
        bool InBattle = false; // whose end reports for itself until the server has answered
        Qor::Engine::TrackingScope UseTrackingInstance(Qor::Engine::TrackingInstance kind, std::optional<int32_t> number) override {
            return InBattle && Operation ? Qor::Engine::TrackingScope() : TestCallbacks::UseTrackingInstance(kind, number);
        }
    } Callbacks;
    struct OpenStore : TestStore {
        bool CanMakePurchases() const override { return true; }
    } Store;
    SmallGame& World;
    Qor::Engine::QorGame Game;
private:
    bool Frame(bool withAnswers);
    void Handle(const std::shared_ptr<Qor::Engine::GameEvent>& event);
    bool TakeRequests();

    Qor::Engine::IAssetBundleDownloader downloader;
    Qor::Engine::IAssets assets;
    Qor::Client::GameMessages messages{Game};
    Qor::Sandbox::Answers answers; // on their way
    size_t taken = 0;              // requests that the server has
};

// For each material as many heroes as it asks for, where there are enough.
Qor::Engine::SacrificeGroups Offer(Qor::Engine::Metagame& rules, const std::vector<Qor::Engine::HeroSacrificeData>& materials,
                                   const Qor::Engine::HeroId& target);
