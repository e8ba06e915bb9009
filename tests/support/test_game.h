#pragma once

#include "engine/config/product_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/event.h"
#include "engine/player/player.h"
#include "protocol/messages.h"
#include "tests/support/recorded_metrics.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

// Requests that the rules sent, in their order.
class SentRequests : public Qor::Engine::IMessageDispatcher {
public:
    struct Request {
        uint32_t MessageId;
        std::string Bytes;
        Qor::Pb::Bytes StateBefore, StateAfter;                             // absent in requests that don't change the player
    };
    std::vector<Request> All;

    template<class R>
    std::vector<R> Of() const {
        std::vector<R> found;
        for (auto& request : All)
            if (request.MessageId == R::MessageId) found.push_back(Qor::Pb::Read<R>(request.Bytes));
        return found;
    }
    template<class R>
    R Last() const {                                                        // std::out_of_range when there was none
        auto found = Of<R>();
        return found.at(found.size() - 1);
    }
protected:
    void SendRecord(uint32_t messageId, const void* record, Writer write) override;
};

struct TestClock : Qor::Engine::IClock {
    int64_t Now = 1'767'268'800'000;                                        // 2026-01-01 12:00
    int64_t MillisecondsSinceEpoch() const override { return Now; }
    void SetReferenceOffset(int64_t) override {}
    void Pass(int64_t seconds) { Now += seconds * 1000; }
};

// Sells what a test lists, everything for 4.99. A purchase waits until the test says how it ends.
struct TestStore : Qor::Engine::IStore {
    struct Product : Qor::Engine::IInAppProduct {
        explicit Product(std::shared_ptr<const Qor::Engine::ProductData> config) : config(std::move(config)) {}
        double Price() const override { return 4.99; }
        std::string CurrencyCode() const override { return "EUR"; }
        std::string FormattedPrice() const override { return "4,99 €"; }
        const Qor::Engine::ProductData& Config() const override { return *config; }
    private:
        std::shared_ptr<const Qor::Engine::ProductData> config;
    };
    std::vector<std::shared_ptr<const Qor::Engine::IInAppProduct>> Products;
    std::vector<std::string> Wanted;                                        // what somebody has begun to buy
    std::weak_ptr<Qor::Engine::IPurchaseListener> Rules;

    void Sell(std::shared_ptr<const Qor::Engine::ProductData> product) { Products.push_back(std::make_shared<Product>(std::move(product))); }
    bool Complete(const std::string& product) { return Rules.lock()->OnProductPurchased(product, "sku." + product, "order 1"); }
    void Fail(const std::string& product, Qor::Engine::PurchaseError error) { Rules.lock()->OnProductPurchaseFailed(product, "sku." + product, error); }

    bool ProductsReceived() const override { return !Products.empty(); }
    std::vector<std::shared_ptr<const Qor::Engine::IInAppProduct>> AvailableProducts() const override { return Products; }
    void PurchaseConsumable(const Qor::Engine::ProductData& product) override;
    void SetListener(std::weak_ptr<Qor::Engine::IPurchaseListener> rules) override { Rules = std::move(rules); }
};

struct TestCallbacks : Qor::Engine::IEngineCallbacks {
    static inline int32_t SpokenLanguage = -1;                              // as the settings keep it; the tour comes in each
    int32_t Language() const override { return SpokenLanguage; }
    RecordedMetrics Reports;
    int32_t Quits = 0;
    std::vector<Qor::Routine> Started;                                      // beside the rules; a test runs them to let their time pass
    std::optional<Qor::Engine::TrackingInstance> Operation;                 // under way, as the reports see it
    std::string BlockedWord;
    int32_t LevelsGained = 0;
    Qor::Engine::IMetricsTracker& Metrics() override { return Reports; }
    Qor::Engine::TrackingScope UseTrackingInstance(Qor::Engine::TrackingInstance kind, std::optional<int32_t> = {}) override;
    Qor::Engine::TrackingScope UseTrackingInstanceIfNotActive(Qor::Engine::TrackingInstance kind, std::optional<int32_t> = {}) override {
        return Operation ? Qor::Engine::TrackingScope() : UseTrackingInstance(kind);
    }
    void QuitApplication() override { Quits++; }
    std::function<Qor::Engine::ScreenType()> Screen = [] { return Qor::Engine::ScreenType::None; };
    Qor::Engine::ScreenType CurrentScreen() const override { return Screen(); }
    bool IsBlockedWord(const std::string& text) const override { return text == BlockedWord; }
    void TriggerLevelUp(const Qor::Engine::Player&, int32_t levels) override { LevelsGained += levels; }
    void StartRoutine(const std::string&, Qor::Routine routine) override { Started.push_back(std::move(routine)); }

    std::map<std::string, int64_t> OfferStarts;                             // offers seen on this device
    std::set<std::pair<std::string, std::string>> StickyTargets;            // places and the groups that they keep to
    bool MarkOfferStarted(const std::string& id, int64_t startTime) override { return OfferStarts.emplace(id, startTime).second; }
    std::optional<int64_t> TryGetOfferStartTime(const std::string& id) const override {
        auto found = OfferStarts.find(id);
        return found == OfferStarts.end() ? std::nullopt : std::optional(found->second);
    }
    void MarkStickyTarget(const std::string& placement, const std::string& target) override { StickyTargets.emplace(placement, target); }
    bool IsStickyTarget(const std::string& placement, const std::string& target) const override {
        return StickyTargets.contains({placement, target});
    }
};

// The rules of a game with the sandbox's data and one of its players. Time stands still unless a test moves the clock.
class TestGame {
public:
    using PlayerState = Qor::Pb::Game::PlayerState;
    // A player of sandbox/data/players; the change is made before the login.
    explicit TestGame(const std::string& player = "veteran", const std::function<void(PlayerState&)>& change = {});
    explicit TestGame(PlayerState state, int64_t loginTime = TestClock().Now);
    ~TestGame();

    SentRequests Requests;
    TestClock Clock;
    TestCallbacks Callbacks;
    TestStore Store;
    Qor::Engine::IAssetBundleDownloader Downloader;
    Qor::Engine::IAssets Assets;
    Qor::Engine::QorGame Game{{Callbacks, Clock, Store, Downloader, Assets, Requests}};
    std::vector<std::shared_ptr<Qor::Engine::GameEvent>> Events;            // until the last Settle, since a test cleared them

    Qor::Engine::Metagame& Metagame() { return Game.Metagame(); }
    Qor::Engine::Player& Player() { return Game.Player(); }
    Qor::Engine::QorConfig& Config() { return Game.Configs(); }

    std::shared_ptr<Qor::Engine::ServerAuthenticatedAction> Login;          // what it was built from, for a game that runs by itself
    std::string FirstState;                                                 // the player's, after the login

    void Run(Qor::Routine routine);                                         // to its end, with all that it hands back
    void Settle();                                                          // handles what waits and collects what was posted
    std::vector<std::string> Told();                                        // the events since the last call: classes, or ids of dialogs
    template<class Action>
    void Do(Action action) {
        Game.SendAction(std::make_shared<Action>(std::move(action)));
        Settle();
    }
    template<class Event>
    std::shared_ptr<Event> Last() const {                                   // null when there was none
        for (auto event = Events.rbegin(); event != Events.rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<Event>(*event)) return found;
        return nullptr;
    }
};
