/*
 * Tests the way from a tap on a product to the consumed purchase, twice over. The first tests put
 * the store between a billing service and a game login that write what is asked of them into one
 * shared list; the test plays the answers by hand, runs frames and compares the list. The order is
 * buy, validate, grant, claim, consume. The last test uses a sandbox server and a whole client,
 * and ends the client after ever more frames to see that the gems arrive once.
 */
#include "client/store/store.h"
#include "core/format.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/messages/actions.h"
#include "engine/player/player.h"
#include "platform/storage/files.h"
#include "protocol/game.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/headless_client.h"
#include "tests/support/log_lines.h"
#include "tests/support/patience.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <cstdlib>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;

namespace {

using Log = std::vector<std::string>;

// A billing service and a login that do nothing but note what the store wants of them.
struct NotingBilling : IBilling {
    explicit NotingBilling(Log& log) : log(log) {}
    void Initialize(IBillingListener& newListener, const std::string&) override { Listener = &newListener; }
    void QueryInventory(const Store::Products& products) override { log.push_back(Format("query {0}", products.size())); }
    void Purchase(const std::string& productId, const std::string& payload) override {
        log.push_back(Format("buy {0} {1}", productId, payload));
    }
    void Consume(const std::string& productId) override { log.push_back(Format("consume {0}", productId)); }
    IBillingListener* Listener = nullptr;
    Log& log;
};
struct NotingRules : IPurchaseListener {
    explicit NotingRules(Log& log) : log(log) {}
    void OnProductsReceived() override { log.push_back("products"); }
    void ValidatePurchase(std::shared_ptr<Pb::Game::Purchase> purchase) override {
        log.push_back(Format("validate {0} {1} {2}", purchase->TransactionId.Get(), purchase->ProductId.Get(),
                             purchase->Tarvo->DisplayedPrice.Get()));
    }
    // The result tells the store whether the product could be granted. False for "unknown" ends
    // the purchase without a consume, as order o4 in the inventory test shows.
    bool OnProductPurchased(const std::string& product, const std::string&, const std::string& order) override {
        log.push_back(Format("grant {0} {1}", product, order));
        return product != "unknown";
    }
    void OnProductPurchaseFailed(const std::string& product, const std::string&, PurchaseError error) override {
        log.push_back(Format("failed {0} {1}", product, error));
    }
    Log& log;
};

// The store id is made from the id, "gems" becoming "p.gems"; buy and consume lines carry the
// store id, while validate, grant and failed lines carry the plain one.
std::shared_ptr<ProductData> Product(const char* id) {
    auto product = std::make_shared<ProductData>();
    product->Id = ProductId(id);
    product->Type = ProductType::Money;
    product->GooglePlayStoreProductId = Format("p.{0}", id);
    return product;
}

struct StoreRun {
    // Told comes first because Billing and Rules keep a reference to it, and Store comes after
    // World and Billing because it is built from them. Members are built in the order they are
    // declared.
    Log Told;
    Platform::World World;
    NotingBilling Billing{Told};
    std::shared_ptr<NotingRules> Rules = std::make_shared<NotingRules>(Told);
    Client::Store Store{World, Billing, "key"};
    const Client::Store::Products Sold = {Product("gems"), Product("gold"), Product("unknown")};

    void Frame(double seconds = 0.1) { World.Frame(seconds); }
    BillingPurchase Order(const char* id, const char* product = "p.gems", BillingState state = BillingState::Purchased) {
        return {id, product, state, "receipt", "signature"};
    }
    // Brings the store to where it can sell, with "unknown" left without a price. Told is cleared
    // before the last frame, so the query is forgotten, while whatever that frame does with owned
    // purchases stays for the first Take.
    void Open(const std::vector<BillingPurchase>& owned = {}) {
        Store.SetListener(Rules);
        Billing.Listener->OnBillingSupported();
        Store.RequestProducts(Sold);
        Billing.Listener->OnQueryInventorySucceeded(owned, {{"p.gems", "0,99 €", 990'000, "EUR"}, {"p.gold", "1 €", 1'000'000, "EUR"}});
        Told.clear();
        Frame();
    }
    std::string Take() {
        std::string lines;
        for (auto& line : std::exchange(Told, {})) lines += (lines.empty() ? "" : "; ") + line;
        return lines;
    }
};

struct StoreTest : testing::Test, StoreRun {};

TEST(Store, EachAnswerLeadsToItsEnd) {
    struct Case {
        const char* Name;
        std::vector<std::function<void(StoreRun&)>> Answers; // one a frame
        const char* Told;
        bool Ended = true;
    };
    auto failed = [](int32_t code) { return [code](StoreRun& test) { test.Billing.Listener->OnPurchaseFailed("no", code); }; };
    auto paid = [](StoreRun& test) { test.Billing.Listener->OnPurchaseSucceeded(test.Order("o1")); };
    auto consumed = [](StoreRun& test) { test.Billing.Listener->OnConsumePurchaseSucceeded(test.Order("o1")); };
    auto valid = [](StoreRun& test) { test.Store.OnPurchaseValidated("o1"); };
    auto claimed = [](bool success) { return [success](StoreRun& test) { test.Store.OnPurchaseClaimed("o1", success); }; };
    // Reading a row: paid brings "validate", valid brings "grant", a claim answer of either kind
    // brings "consume", and consumed ends it. Waits of 9.5 and 1 seconds, with the 0.1 frame after
    // each, make 10.7 seconds, long enough for the store to validate again by itself. A granted
    // purchase is not granted twice: in "no word of the claim" the second valid adds no line, and
    // a refusal then leads to consume without a failure.
    const Case cases[] = {
        {"paid", {paid, valid, claimed(true), consumed}, "validate o1 gems 0,99 €; grant gems o1; consume p.gems"},
        {"claim refused", {paid, valid, claimed(false), consumed}, "validate o1 gems 0,99 €; grant gems o1; consume p.gems"},
        {"not consumed",
         {paid, valid, claimed(true), [](StoreRun& test) { test.Billing.Listener->OnConsumePurchaseFailed("no"); }},
         "validate o1 gems 0,99 €; grant gems o1; consume p.gems; failed gems Consume"},
        {"invalid, or claimed before",
         {paid, [](StoreRun& test) { test.Store.OnPurchaseValidationFailed("o1"); }, consumed},
         "validate o1 gems 0,99 €; consume p.gems; failed gems ValidationFailed"},
        {"validated again",
         {paid, [](StoreRun& test) { test.Store.OnPurchaseValidationRetry("o1"); }, [](StoreRun& test) { test.Frame(9.5); },
          [](StoreRun& test) { test.Frame(1); }, valid, claimed(true), consumed},
         "validate o1 gems 0,99 €; validate o1 gems 0,99 €; grant gems o1; consume p.gems"},
        {"no word of the check", // and then two
         {paid, [](StoreRun& test) { test.Frame(9.5); }, [](StoreRun& test) { test.Frame(1); }, valid, valid, claimed(true), consumed},
         "validate o1 gems 0,99 €; validate o1 gems 0,99 €; grant gems o1; consume p.gems"},
        {"no word of the claim",
         {paid, valid, [](StoreRun& test) { test.Frame(9.5); }, [](StoreRun& test) { test.Frame(1); }, valid,
          [](StoreRun& test) { test.Store.OnPurchaseValidationFailed("o1"); }, consumed},
         "validate o1 gems 0,99 €; grant gems o1; validate o1 gems 0,99 €; consume p.gems"},
        {"answers to something else",
         {paid, claimed(true), [](StoreRun& test) { test.Store.OnPurchaseValidated("o2"); }},
         "validate o1 gems 0,99 €",
         false},
        {"canceled", {failed(1)}, "failed gems Canceled"},
        {"canceled by the player", {failed(-1005)}, "failed gems UserCanceled"},
        {"undecided", {failed(-1002)}, "", false},
        {"owned already", {failed(7)}, "query 3; failed gems ItemAlreadyOwned"}, // which is validated next
        {"broken off", {failed(12345)}, "query 3; failed gems Unknown"},
    };
    // Collects over the whole table, so the order at the end follows it: the first line comes from
    // "claim refused", the other two from "answers to something else".
    LogLines errors;
    for (auto& test : cases) {
        SCOPED_TRACE(test.Name);
        StoreRun run;
        run.Open();
        run.Store.PurchaseConsumable(*run.Sold[0]);
        EXPECT_TRUE(run.Store.PurchaseDialogOpen());
        run.Frame();
        EXPECT_EQ(run.Take(), "buy p.gems Z2Vtcw==");
        for (auto& answer : test.Answers) {
            answer(run);
            run.Frame();
        }
        EXPECT_EQ(run.Take(), test.Told);
        EXPECT_EQ(run.Store.PurchaseInProgress(), !test.Ended);
    }
    EXPECT_THAT(errors, testing::ElementsAre("The server refused the claim of purchase o1",
                                             "OnPurchaseClaimed : activeTransaction state is Validating ",
                                             "OnPurchaseValidated : transaction ids don't match o2 != o1"));
}

TEST_F(StoreTest, AnEarlierOrderIsNotWhatIsBeingBought) {
    Open();
    for (auto* order : {"o1", "o2"}) {
        Store.PurchaseConsumable(*Sold[0]);
        Frame();
        // Billing may report orders other than the one just asked for. In the second round o1 is
        // already consumed, so it must not be validated again, and o2 is the one that is followed.
        for (auto& reported : {Order("o0", "p.gold"), Order("o1"), Order(order)}) {
            Billing.Listener->OnPurchaseSucceeded(reported);
            Frame();
        }
        Store.OnPurchaseValidated(order);
        Frame();
        Store.OnPurchaseClaimed(order, true);
        Frame();
        Billing.Listener->OnConsumePurchaseSucceeded(Order(order));
        Frame();
        EXPECT_EQ(Take(), Format("buy p.gems Z2Vtcw==; validate {0} gems 0,99 €; grant gems {0}; consume p.gems", order));
    }
}

TEST_F(StoreTest, SellsOnlyWhatItCan) {
    // Runs no frame, so it shows what is refused at once; an accepted purchase gives "" here and
    // is passed to billing in the next frame.
    auto refusal = [&](const ProductData& product) {
        Store.PurchaseConsumable(product);
        return Take();
    };
    Store.SetListener(Rules);
    EXPECT_EQ(refusal(*Sold[0]), "failed gems StoreDisabled");
    Billing.Listener->OnBillingSupported();
    EXPECT_EQ(refusal(*Sold[0]), "failed gems ProductsNotReceived");
    Open();
    EXPECT_EQ(refusal(*Product("house")), "failed house InvalidProduct");
    auto nameless = Product("gems");
    nameless->GooglePlayStoreProductId = "";
    EXPECT_EQ(refusal(*nameless), "failed gems InvalidProduct");
    EXPECT_EQ(refusal(*Sold[0]), "");
    EXPECT_EQ(refusal(*Sold[1]), "failed gold PurchaseInProgress");
    Frame();
    Take();
    // The request is not sent during a purchase, yet it already takes back ProductsReceived, so
    // the old answer no longer counts.
    Store.RequestProducts(Sold);
    EXPECT_EQ(Take(), ""); // not while something is being bought
    EXPECT_FALSE(Store.ProductsReceived());
}

TEST_F(StoreTest, StaysOpenWhenTheInventoryCannotBeReadAfterAFailedPurchase) {
    Open();
    Store.PurchaseConsumable(*Sold[0]);
    Frame();
    Billing.Listener->OnPurchaseFailed("no", BillingResponse::ServiceUnavailable);
    Frame();
    // A failed reading leaves the prices from Open in force, so gold can be bought right away, and
    // the failed gems purchase no longer stands in the way.
    Billing.Listener->OnQueryInventoryFailed("no");
    EXPECT_TRUE(Store.ProductsReceived());
    Take();
    Store.PurchaseConsumable(*Sold[1]);
    Frame();
    EXPECT_EQ(Take(), "buy p.gold Z29sZA==");
}

TEST_F(StoreTest, EachLoginAsksForItself) {
    Open();
    // In the first round the new login comes before an answer, in the second the answer to the old
    // request arrives after it. Either way that request is void, and the new login has to send a
    // query of its own.
    for (bool isAnsweredLate : {false, true}) {
        Store.RequestProducts(Sold);
        Store.SetListener(Rules);                                           // before there is an answer
        if (isAnsweredLate) Billing.Listener->OnQueryInventorySucceeded({}, {});
        EXPECT_FALSE(Store.ProductsReceived());
        Take();
        Store.RequestProducts(Sold);
        EXPECT_EQ(Take(), "query 3");
        Billing.Listener->OnQueryInventorySucceeded({}, {});
        EXPECT_TRUE(Store.ProductsReceived());
    }
}

TEST_F(StoreTest, WhatTheInventoryHoldsIsFinished) {
    LogLines errors;
    // o1 is listed twice and validated once; the refunded o2 is consumed with no validation or
    // grant; o3 is for a product the store does not sell and is logged; o4 is sold but unpriced,
    // so its line ends in a space. They are worked through one at a time, so o2 waits until o1 has
    // ended.
    Open({Order("o1"), Order("o1"), Order("o2", "p.gold", BillingState::Refunded), Order("o3", "p.elsewhere"), Order("o4", "p.unknown")});
    EXPECT_EQ(Take(), "validate o1 gems 0,99 €");
    Store.OnPurchaseValidated("o1");
    // The validation is already in, but without a listener there is nobody to grant to. The store
    // keeps that state and grants once the next listener is set, without validating again.
    Rules.reset(); // the login ends here
    Frame();
    EXPECT_EQ(Take(), "");
    Rules = std::make_shared<NotingRules>(Told);
    Store.SetListener(Rules);
    Frame();
    EXPECT_EQ(Take(), "grant gems o1");
    // Setting a listener while a claim is unanswered sends o1 back to validation instead of
    // waiting for the answer.
    Store.SetListener(Rules); // and here, with the claim on its way
    Frame();
    EXPECT_EQ(Take(), "validate o1 gems 0,99 €");
    Store.OnPurchaseValidationFailed("o1");
    Frame();
    Billing.Listener->OnConsumePurchaseSucceeded(Order("o1"));
    Frame();
    Frame();
    EXPECT_EQ(Take(), "consume p.gems; failed gems ValidationFailed; consume p.gold");
    Store.OnPurchaseClaimed("o1", true); // to the first claim
    EXPECT_THAT(errors, testing::ElementsAre("No product config found for unvalidated purchase o3"));
    Billing.Listener->OnConsumePurchaseSucceeded(Order("o2"));
    Frame();
    Frame();
    EXPECT_EQ(Take(), "validate o4 unknown ");
    Store.OnPurchaseValidated("o4");
    Frame();
    EXPECT_EQ(Take(), "grant unknown o4"); // nobody knows it: kept for another start
    EXPECT_FALSE(Store.PurchaseInProgress());
}

// --- a real purchase, with the small game's server and a billing service that keeps what was paid in a file ---

struct PurchaseTest : testing::Test {
    FreshFolder Folder;
    boost::asio::io_context Io;
    Sandbox::Server Server{Io,
                           {.Config = Sandbox::GameConfigBytes(),
                            .Texts = Sandbox::TextsBytes(),
                            .NewPlayer = Sandbox::PlayerBytes("veteran"),
                            .Bundles = Sandbox::Bundles()}};

    PurchaseTest() {
        setenv("QOR_AUTH_API_URL", Server.AuthApiUrl().c_str(), 1);
        setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
        setenv("QOR_BILLING_KEY", "key", 1);
    }

    // A client that looks at the shop.
    struct Run {
        // A Run is one start of the program on the same folder, and its destruction stands for the
        // kill. The constructor returns when prices are known and the server has acknowledged what
        // was sent, so a test starts from rest.
        explicit Run(PurchaseTest& test) : test(test), client(test.Folder, [](auto&) {}) {
            client.Frame(0.01); // the others are run here, since nobody is to play
            Until([&] { return client.Device.Store.ProductsReceived() && client.Session->Connection.HasAllAcknowledged(); });
        }
        template<class Condition>
        void Until(Condition isSo) {
            // Client and server share this one thread: a frame, then the waiting game events, then
            // the server's ready work. poll does not block, and leaves the io_context stopped when
            // it runs out of work, so restart must come first. The condition is tested before a
            // frame is run, so one that already holds costs none.
            Patience patience;
            while (!isSo()) {
                if (patience.IsOver()) throw std::runtime_error("Nothing more happens.");
                client.Device.World.Frame(0.01);
                while (client.Session->Game.PollEvent()) {}
                test.Io.restart();
                test.Io.poll();
                if (client.Session->Game.IsLoggedIn() && !client.Device.Store.ProductsReceived()) {
                    auto& products = client.Session->Game.Configs().Products;
                    client.Device.Store.RequestProducts({products.begin(), products.end()});
                }
            }
        }
        void Buy(const char* product) {
            InAppPurchaseProductAction action;
            action.ProductId = ProductId(product);
            client.Session->Game.SendAction(std::make_shared<InAppPurchaseProductAction>(action));
            Until([&] { return client.Device.Store.PurchaseInProgress(); });
        }
        int32_t Gems() { return client.Session->Game.Player().Gems(); }
        PurchaseTest& test;
        HeadlessClient client;
    };
    // A missing file counts as an empty list, so nothing is paid before the first purchase.
    bool IsPaid() const { return Platform::ReadFile(Folder / "purchases").value_or("[]") != "[]"; }
};

TEST_F(PurchaseTest, IsGrantedOnceWhereverTheProgramWasKilled) {
    int32_t gems = Run(*this).Gems();
    bool isOver = false;
    // Kills the program zero frames into the purchase, then one, then two, and so on, until a run
    // lives long enough to finish it. The kill thus moves through the purchase one frame at a
    // time.
    for (int frames = 0; !isOver; frames++) {
        SCOPED_TRACE(frames);
        {
            Run run(*this);
            run.Buy("gems2");
            // Tested before a frame and lowered by one each time: with frames at 2 it fails at 2
            // and 1 and holds at 0, which makes two frames.
            run.Until([&, left = frames]() mutable { return left-- == 0; });
            isOver = !run.client.Device.Store.PurchaseInProgress();
        }
        // Owed as soon as the billing file lists the payment, or when the purchase has ended; a
        // kill before payment owes nothing. It is added once at most in a round, though two starts
        // may have worked on the purchase.
        if (IsPaid() || isOver) gems += 500;
        {
            Run next(*this);
            next.Until([&] { return !IsPaid() && !next.client.Device.Store.PurchaseInProgress(); });
            EXPECT_EQ(next.Gems(), gems);
            // Without this wait the client could be gone before the server has the grant, and the
            // third start would show fewer gems.
            next.Until([&] { return next.client.Session->Connection.HasAllAcknowledged(); });
        }
        ASSERT_EQ(Run(*this).Gems(), gems); // as the server knows it
    }
    EXPECT_EQ(Server.Script().Complaint, "");
}

}
