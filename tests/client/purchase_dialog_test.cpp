/*
 * Buys the same product twice against a local billing and answers the dialog with no first and
 * with yes second. The billing asks on the stage's canvas, the taps answer it, and the store
 * passes the outcome to a listener that notes it as a word. The product has to be requested and
 * the stage has to run before the first purchase.
 */
#include "client/game/types.h"
#include "client/store/purchase_dialog.h"
#include "client/store/store.h"
#include "engine/config/product_data.h"
#include "engine/foundation/localization.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;

TEST(PurchaseDialog, BuysOnlyWhatThePlayerWants) {
    // It makes itself the current localization and resets the global when it goes. As the first
    // local of the test it is destroyed last, after the store and the stage.
    struct German : Engine::ILocalization {
        German() { Engine::CurrentLocalization = this; }
        ~German() override { Engine::CurrentLocalization = nullptr; }
        std::string GetLocalization(std::string_view key) const override { return key == "device.purchase.desc" ? "{0} für {1}?" : std::string(key); }
    } german;
    struct Rules : Engine::IPurchaseListener {
        std::vector<std::string> Heard;
        void OnProductsReceived() override {}
        void ValidatePurchase(std::shared_ptr<Pb::Game::Purchase>) override { Heard.push_back("paid"); }
        bool OnProductPurchased(const std::string&, const std::string&, const std::string&) override { return true; }
        void OnProductPurchaseFailed(const std::string&, const std::string&, Engine::PurchaseError error) override {
            Heard.push_back(Format("{0}", error));
        }
    };
    FreshFolder folder;
    Stage stage;
    RegisterClientTypes(stage.World);
    stage.World.The<Platform::Content>().AddFolder("content");
    LocalBilling billing(folder / "billing");
    AskForPurchasesOn(stage.Canvas, billing);
    Client::Store store(stage.World, billing, "key");
    auto rules = std::make_shared<Rules>();
    store.SetListener(rules);

    auto gems = std::make_shared<Engine::ProductData>();
    gems->Id = Engine::ProductId("gems1");
    gems->Type = Engine::ProductType::Money;
    gems->GooglePlayStoreProductId = "product.gems1";
    gems->ReferencePriceUsd = 0.99;
    stage.Run(0.1);
    store.RequestProducts({gems});
    stage.Run(0.1);
    for (auto* answer : {"NoButton", "YesButton"}) {
        store.PurchaseConsumable(*gems);
        stage.Run(0.5);
        EXPECT_THAT(stage.At("Middle_YesNo/Description").Get<Platform::Text>()->GetText(), testing::HasSubstr("für $0.99?"));
        // Heard is empty in the first round and holds UserCanceled in the second, so this touch
        // comes just before the yes. It must not count as a no, or paid would be missing.
        if (!rules->Heard.empty()) stage.Drag("NoButton", {{}}, 0.05);      // the second touch of a slow finger
        stage.Tap(answer);
        stage.Run(0.1);
    }
    EXPECT_THAT(rules->Heard, testing::ElementsAre("UserCanceled", "paid"));
    EXPECT_TRUE(stage.Log.empty());
}
