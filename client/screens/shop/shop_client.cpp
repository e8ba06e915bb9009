#include "client/screens/shop/shop_client.h"

#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/tabs.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/foundation/services.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "engine/rules/guild/pvp_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ShopClient::Parts : View {
    static inline const Strings Of{"Pages/Shop"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<UScrollList> ShopTab{*this, "ShopTab"};
    OrderedMap<std::string, int32_t> Groups;                                // the places of those that links name
};

struct ShopClient::Card : View {
    static inline const Strings Of{"Menu/ProductCard"};
    Link<Text> Name{*this, "Name"}, Amount{*this, "Amount"}, Price{*this, "PriceText"}, RibbonText{*this, "RibbonText"};
    Link<Image> Icon{*this, "Icon"}, Currency{*this, "Currency"};
    Link<Object> Ribbon{*this, "Ribbon"};
};

void ShopClient::RegisterTypes(Types& types) {
    types.AddView<Parts>();
    types.AddView<Card>();
}

ShopClient::ShopClient(MetaClient& meta) : ClientBase(meta, ScreenType::Shop), parts(Bound<Parts>()) {
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        this->meta.SetActivityUI(MetaClient::TabIdToActivityUI(tab.Owner().Name));
        TabOpened(ShopTab(std::max(0, parts->Tabs->CurrentTabIndex())));
    });
    screen->Enabled.Add(*this, [this] { RefreshProducts(); });
}
ShopClient::~ShopClient() = default;

void ShopClient::ShowPage() { RefreshProducts(); }
void ShopClient::ReopenAt(ShopTab tab) { parts->Tabs->OpenTab(int32_t(tab)); }
void ShopClient::OpenTab(ShopTab tab, const std::string& targetGroup) {
    parts->Tabs->OpenTab(int32_t(tab));
    auto* group = parts->Groups.Find(targetGroup);
    if (group) parts->ShopTab->CenterToItem(*group);
}

void ShopClient::SetScrollable(bool value) { parts->ShopTab->CanScroll = value; }

// --- the list of goods ---

struct GroupName { ProductGroup Group; const char *Name, *Title; };
static constexpr GroupName GroupNames[] = {
    {ProductGroup::ShopOfferLarge, "ShopOffers", "specialoffers"}, {ProductGroup::ShopOffer, "ShopOffers", "specialoffers"}, {ProductGroup::Gems, "Gems", "gems"},
    {ProductGroup::Coins, "Coins", "coins"}, {ProductGroup::Bundles, "Bundles", "bundles"}, {ProductGroup::BossEnergy, "Chaos Energy", "chaosenergy"},
    {ProductGroup::PvPEnergy, "PvP Energy", "pvpenergy"}, {ProductGroup::Chests, "Chests", "chests"}, {ProductGroup::Boost, "Boost", "boost"}};

static bool CanBeOrdered(const ProductData& product) {                      // gems buy only these
    return product.Type != ProductType::Gems || product.Group == ProductGroup::Chests || product.Group == ProductGroup::PvPEnergy ||
           product.Group == ProductGroup::BossEnergy;
}

std::vector<ShopClient::Product> ShopClient::GoodsOf(ProductGroup group) const {
    if (group == ProductGroup::PvPEnergy && !metagame.PvPEngine->PvPUnlocked()) return {};
    if (group == ProductGroup::BossEnergy && !player.GuildBossUnlocked()) return {};
    std::vector<Product> goods;
    for (auto& product : conf.Products)
        if (product->Group == group && product->Visible && CanBeOrdered(*product) && !PriceOf(*product).empty() &&
            (!product->IsOffer() || metagame.OfferEngine->IsOfferActive(*product)))
            goods.push_back(product);
    return goods;
}

std::string ShopClient::PriceOf(const ProductData& product) const {
    if (product.Type != ProductType::Money) return Format("{0}", product.PriceGems > 0 ? product.PriceGems : product.PriceCredits);
    if (product.InAppProduct) return product.InAppProduct->FormattedPrice();
    for (auto& offered : game.Store.AvailableProducts())
        if (offered->Config().Id == product.Id) return offered->FormattedPrice();
    return "";
}

void ShopClient::RefreshTimers() {                                          // the store's answer may come at any time
    if (!game.Store.ProductsReceived()) game.Store.RequestProducts({conf.Products.begin(), conf.Products.end()});
    else if (goods != game.Store.AvailableProducts().size()) RefreshProducts();
}

void ShopClient::RefreshProducts() {
    if (!screen->IsActive()) return;
    goods = game.Store.AvailableProducts().size();
    parts->ShopTab->Clear();
    parts->Groups.Clear();
    auto order = conf.globals->ShopGroupOrder;
    for (auto& group : GroupNames) order.push_back(group.Group);            // those without a place of their own come last
    std::vector<ProductGroup> shown;
    for (auto group : order) {
        auto name = std::ranges::find(GroupNames, group, &GroupName::Group);
        if (name == std::end(GroupNames) || std::ranges::count(shown, group)) continue;
        shown.push_back(group);
        auto products = GoodsOf(group);
        if (products.empty()) continue;
        auto& block = world.The<Content>().Make("Shop/Group", world.Workshop);
        block.Search("Heading")->InChildren<Text>(true)->SetText(Localized(Format("shop.banner.{0}", name->Title)));
        if (!parts->Groups.Contains(name->Name)) parts->Groups[name->Name] = int32_t(parts->ShopTab->GetItems().size());
        parts->ShopTab->Add(block);
        for (auto& product : products) InstantiateShopProduct(*product, true, ShopBuyActionType::Buy, OfferLayout::Normal).SetParent(*block.Search("Items"));
    }
}

// --- cards ---

static std::pair<const char*, int32_t> Contents(const ProductData& product) {              // what it is bought for
    for (auto [sprite, amount] : {std::pair("Gems", product.RewardGems + product.DailyGemReward * product.Days), {"Gold", product.RewardCredits},
                                  {"Energy", product.RewardEnergy}, {"Titan", product.RewardBossEnergy}, {"PvPEnergy", product.RewardPvPEnergy},
                                  {"RareSummon", product.RewardRareSummons}, {"Ticket", product.RewardLootTickets}})
        if (amount > 0) return {sprite, amount};
    return {"GoldChest", 0};
}

Object& ShopClient::MakeCard(const ProductData& product, const std::string& price, Action buy) {
    auto& object = world.The<Content>().Make("Menu/ProductCard", world.Workshop);
    Card card;
    card.Bind(object);
    auto [sprite, amount] = Contents(product);
    bool isFirst = product.HasOneTimeOffer && player.GetPurchaseCount(product.Id.StringValue()) == 0;
    card.Name->SetText(product.Name());
    card.Icon->Sprite = sprite;
    card.Amount->SetText(amount > 1 ? Format("{0}", isFirst ? amount * 2 : amount) : "");
    card.Price->SetText(price);
    card.Currency->Owner().SetActive(product.Type != ProductType::Money);
    card.Currency->Sprite = product.PriceGems > 0 ? "Gems" : "Gold";
    card.Ribbon->SetActive(isFirst);
    card.RibbonText->SetText("x2");
    OnTap(object.GetOrAdd<Button>(), std::move(buy));
    return object;
}

Object& ShopClient::InstantiateShopProduct(const ProductData& product, bool, ShopBuyActionType action, OfferLayout) {
    auto known = std::make_shared<const ProductData>(product);
    return MakeCard(product, action == ShopBuyActionType::Shortcut ? Localized("shop.view") : PriceOf(product), [this, known, action] {
        if (action == ShopBuyActionType::Buy) meta.ShopPurchases->Buy(known, PriceOf(*known));
        else OpenTab(ShopTab::Main);
    });
}

Object& ShopClient::InstantiateDialogProduct(const IInAppProduct& product, Action buy) { return MakeCard(product.Config(), product.FormattedPrice(), std::move(buy)); }

Object& ShopClient::InstantiateShopBanner(const std::string& title) {
    auto& banner = world.The<Content>().Make("heading", world.Workshop);
    banner.InChildren<Text>(true)->SetText(title);
    return banner;
}

}
