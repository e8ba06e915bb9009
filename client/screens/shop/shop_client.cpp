/*
 * Runs the shop's page: its tabs, the player's points and the list with a card for each product.
 * The constructor lays out the headings and adds the goods that aren't sold for money.
 * RefreshPlayer starts WaitForStore, which adds the money products once offers and store have
 * answered. After that RefreshProducts renews the cards, adds offers that have become active and
 * hides groups without goods. The map of cards by product id is shared by all these steps and
 * keeps a product from being added twice.
 */
#include "client/screens/shop/shop_client.h"

#include "client/screens/menu/liveops.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/screens/shop/summon_tab.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/game/metrics.h"
#include "engine/game/store.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ShopClient::Parts : ViewOf<ShopClient::Parts> {
    static inline const Strings Of{"Pages/Shop"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<UScrollList> ShopTab{*this, "ShopTab"};
    Link<RollingNumber> Honor{*this, "HonorAmount"}, GuildPoints{*this, "GuildPointsAmount"}, PvPPoints{*this, "PvpPointsAmount"};
    Link<Object> PvPPlace{*this, "PvpPoints"};
};

void ShopClient::RegisterTypes(Types& types) {
    ShopItem::RegisterTypes(types);
}

ShopClient::ShopClient(MetaClient& client) : ClientBase(client, ScreenType::Shop), parts(Bound<Parts>()) {
    ShopLog.Debug("Initializing shop client");
    InitializeHeaders();
    InitializeProducts();
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { HandleTabChange(tab.Id); });
    // One for a shop not seen since the summon highlight last changed, plus one for each new
    // offer: last viewed at 100, highlight changed at 200 and 2 new offers make 3. A shop that was
    // never viewed counts as unseen, and beginners get no marker.
    hub.MarkerManager->Add("Shop", [this] {
        if (meta.IsBeginner()) return 0;
        bool isNew = player.ShopLastViewed() <= 0 || player.ShopLastViewed() < player.SummonHighlightLastUpdated();
        return int32_t(isNew) + metagame.OfferEngine->NewShopOfferCount();
    });
}
ShopClient::~ShopClient() = default;

// --- the page ---

void ShopClient::ShowPage() {
    if (auto tab = parts->Tabs->CurrentTab()) meta.SetActivityUI(MetaClient::TabIdToActivityUI(tab->Id));
    TrackIAPs();
    if (meta.TutorialClient->NextSlideOnAction("GoToShop")) {               // a slide points at the first goods
        OpenTab(ShopTab::Main);
        parts->ShopTab->ResetPosition();
        // Scrolling stays off until SetScrollable(true) is called; a later ShowPage doesn't turn
        // it on again.
        SetScrollable(false);
    }
    // Offers are brought up to date before RefreshProducts reads which are active, and the visit
    // is noted before the markers are counted again.
    metagame.OfferEngine->UpdateOffers();
    RefreshProducts();
    metagame.VoucherEngine->MarkShopViewed();
    hub.MarkerManager->RefreshAllMarkers();
}

// Tabs can also change while another page of the main menu is open; then nothing is tracked or
// refreshed, and TabOpened isn't raised.
void ShopClient::HandleTabChange(const std::string& tab) {
    if (meta.Navigation->CurrentTab() != MainMenuPage::Shop) return;
    meta.SetActivityUI(MetaClient::TabIdToActivityUI(tab));
    if (tab == "Summon") TrackIAPs();
    RefreshPlayer();
    // The order of the tabs must match ShopTab, since the index is cast to it here and back in
    // OpenTab. An index below 0, when no tab is open, counts as the first.
    TabOpened(ShopTab(std::max(0, parts->Tabs->CurrentTabIndex())));
}

// The target is the name of a group in the list, as NameOfGroup gives it. Centering has to wait
// for the list, so it runs as a routine of its own.
void ShopClient::OpenTab(ShopTab tab, const std::string& targetGroup) {
    parts->Tabs->OpenTab(int32_t(tab));
    if (!targetGroup.empty()) Start("ShopClient.BringIntoView", BringIntoView(targetGroup));
}
// The name is taken by value, because the routine goes on after the caller's string may be gone.
Routine ShopClient::BringIntoView(std::string group) {
    auto& list = parts->ShopTab->Owner();
    // Waits for one second of real time at most, then goes on even if the list is still inactive.
    for (double end = world.Time.Real + 1; !list.Active() && world.Time.Real < end;) co_yield Nothing;     // its page is still on the way
    co_yield Nothing;                                                       // and its cards are placed
    parts->ShopTab->CenterToGroup(group);
}
// The tab is chosen before the screen changes, so that the main menu comes up on the shop.
void ShopClient::ExitShop() {
    meta.Navigation->ShowNavigation(true);
    meta.Navigation->OpenTab(MainMenuPage::Shop);
    screens.GoToScreen(ScreenType::MainMenuNavigation);
}
void ShopClient::SetScrollable(bool value) { parts->ShopTab->CanScroll = value; }

void ShopClient::RefreshPlayer() {
    // Refreshes come often, but the wait for the store is started only while no routine is held
    // and the products haven't arrived.
    if (!store && !hasProducts) store = hub.Start("ShopClient.Store", WaitForStore());
    bool hasPvP = metagame.PvPEngine->PvPUnlocked();
    parts->Honor->Roll(player.Honor());
    parts->GuildPoints->Roll(player.GuildPoints());
    parts->PvPPlace->SetActive(hasPvP);
    if (hasPvP) parts->PvPPoints->Roll(player.PvpPoints());
}

// --- the list of goods ---

struct GoodsGroup {
    ProductGroup Group;
    std::string_view Name, Title, Container;
    int32_t Slot = 0;
    bool IsLinked = false;                                                  // shortcuts lead there
};
// Name is the group's key in the list, so two entries may share a heading: both kinds of shop
// offer go under "ShopOffers", in slots 0 and 1. An entry that leaves out its last fields gets
// slot 0 and no shortcuts.
static constexpr GoodsGroup goodsGroups[] = {
    {ProductGroup::Gems, "Gems", "shop.banner.gems", "Shop/Cards", 0, true},
    {ProductGroup::Coins, "Coins", "shop.banner.coins", "Shop/Cards"},
    {ProductGroup::Bundles, "Bundles", "shop.banner.bundles", "Shop/Cards"},
    {ProductGroup::Tests, "Tests", "", "Shop/Cards"},
    {ProductGroup::BossEnergy, "Chaos Energy", "shop.banner.chaosenergy", "Shop/Cards", 0, true},
    {ProductGroup::PvPEnergy, "PvP Energy", "shop.banner.pvpenergy", "Shop/Cards", 0, true},
    {ProductGroup::Chests, "Chests", "shop.banner.chests", "Shop/Cards", 0, true},
    {ProductGroup::ShopOffer, "ShopOffers", "shop.banner.specialoffers", "Shop/Banners", 0, true},
    {ProductGroup::ShopOfferLarge, "ShopOffers", "shop.banner.specialoffers", "Shop/Banners", 1},
    {ProductGroup::Boost, "Boost", "shop.banner.boost", "Shop/Cards"}};
// Used for whatever group the table lacks, regardless of the Group it carries. InitializeHeaders
// recognizes it by its address, so GroupOf has to return references and not copies.
static constexpr GoodsGroup unknownGoods{ProductGroup::Offer, "Unknown items", "", "Shop/Cards"};

static const GoodsGroup& GroupOf(ProductGroup group) {
    auto found = std::ranges::find(goodsGroups, group, &GoodsGroup::Group);
    return found == std::end(goodsGroups) ? unknownGoods : *found;
}
// Chests give "Chests", while Coins give an empty name, as they aren't linked; OpenTab then opens
// the tab without scrolling.
std::string_view ShopClient::NameOfGroup(ProductGroup group) {
    auto& known = GroupOf(group);
    return known.IsLinked ? known.Name : "";
}

// Made at the first request for an id and then handed out again, so groups with the same container
// share one pattern.
Object& ShopClient::Pattern(std::string_view id) {                          // of which the list makes copies
    auto& pattern = patterns[std::string(id)];
    if (!pattern) pattern = world.The<Content>().Make(id, world.Workshop);
    return *pattern;
}

// Returns the key under which cards are added. It may be called again for a group that is already
// there. Without a title the name itself becomes the heading, as with "Tests".
std::string ShopClient::MakeGroup(ProductGroup type) {
    auto& group = GroupOf(type);
    std::string name(group.Name);
    parts->ShopTab->AddGroupIfNew(name, group.Title.empty() ? name : Localized(group.Title), Pattern(group.Container), Pattern("heading"), group.Slot);
    return name;
}

// Headings are made before the cards so that the configured order decides; groups it leaves out
// follow in the order of the visible products. Unknown groups get no heading here, only once
// AddProduct has a card for them.
void ShopClient::InitializeHeaders() {
    auto make = [this](ProductGroup group) {
        if (&GroupOf(group) != &unknownGoods) MakeGroup(group);
    };
    for (auto group : conf.globals->ShopGroupOrder) make(group);
    for (auto& product : conf.Products)
        if (product->Visible) make(product->Group);
}

// True means that the product has a card, even if an earlier call made it; false means that it is
// hidden or its offer isn't active.
bool ShopClient::AddProduct(const Product& product) {
    // Only ShopOffer counts as an offer here. ShopOfferLarge is treated like ordinary goods:
    // normal layout, a button that buys, and no check whether the offer is active.
    bool isOffer = product->Group == ProductGroup::ShopOffer;
    if (isOffer && !metagame.OfferEngine->IsOfferActive(*product)) return false;
    if (!product->Visible) return false;
    if (cards.Contains(product->Id)) return true;
    auto& card = isOffer ? InstantiateShopProduct(*product, ShopBuyActionType::Info, OfferLayout::Small)
                         : InstantiateShopProduct(*product, ShopBuyActionType::Buy, OfferLayout::Normal);
    auto& group = GroupOf(product->Group);
    parts->ShopTab->AddWithGroupAndHeader(card, MakeGroup(product->Group), Pattern(group.Container), Pattern("heading"), group.Slot);
    cards.Set(product->Id, card.Get<ShopItem>());
    return true;
}

// Products for money are left to InitializeInAppProducts, which needs the store's answer.
void ShopClient::InitializeProducts() {
    ShopLog.Debug("Initializing non in-app products");
    for (auto& product : conf.Products)
        if (product->Visible && product->Type != ProductType::Money && AddProduct(product))
            ShopLog.Debug("Added non in-app product {0} to shop page", product->Id);
}

// A product gets a card only if the store sells it as well as the configuration listing it. Offers
// are passed over, since those of the shop come in through InitializeShopOffers.
void ShopClient::InitializeInAppProducts() {
    ShopLog.Debug("Initializing in-app products");
    auto sold = game.Store.AvailableProducts();
    for (auto& product : conf.Products) {
        bool isSold = std::ranges::any_of(sold, [&](auto& own) { return own->Config().Id == product->Id; });
        if (isSold && product->Type == ProductType::Money && !product->IsOffer() && AddProduct(product))
            ShopLog.Debug("Added normal product {0} to shop page", product->Id);
    }
    meta.Liveops->TryShowUnseenLiveopsEvents();
}

// Called with every RefreshProducts once store and offers are ready. An offer whose card is still
// in the map is passed over; one taken out by RemoveProduct gets a new card when it is active
// again.
void ShopClient::InitializeShopOffers() {
    auto& active = metagame.OfferEngine->GetActiveShopOffers();
    ShopLog.Debug("Initializing {0} shop offers", active.size());
    for (auto& offer : active)                                              // one that was over may have begun anew
        if (!cards.Contains(offer->Id) && AddProduct(offer)) ShopLog.Debug("Added shop offer product {0} to shop page", offer->Id);
    ShopLog.Debug("Initializing {0} carousel offers", metagame.OfferEngine->GetActiveCarouselOffers().size());      // they stand in the news
}

// Waits for the offers first, then asks the store once a second until its products are there, but
// holds the request back while a purchase is in progress. The cards come after both, as they need
// the answers.
Routine ShopClient::WaitForStore() {
    constexpr float pause = 1;                                              // seconds from one question to the next
    while (!metagame.OfferEngine->IsOffersLoaded()) co_yield Nothing;
    while (!game.Store.ProductsReceived()) {
        if (!game.Store.PurchaseInProgress()) game.Store.RequestProducts({conf.Products.begin(), conf.Products.end()});
        co_yield WaitSeconds(pause);
    }
    hasProducts = true;
    metagame.OfferEngine->UpdateOffers();                                   // the news, which may open now, show them
    InitializeInAppProducts();
    RefreshProducts();
    hub.MarkerManager->RefreshAllMarkers();
}

void ShopClient::RefreshProducts() {
    ShopLog.Debug("Refreshing products");
    for (auto& [id, card] : OrderedMap(cards)) {
        // An entry can outlast its card, so an empty one is passed over.
        if (!card) continue;
        card->RefreshStatus();
        card->Update();                                                     // an offer may have ended unseen: it goes before it is back
    }
    // ShowPage may come here before store and offers have answered. Shop offers are then left out,
    // and WaitForStore calls again when both are ready.
    if (game.Store.ProductsReceived() && metagame.OfferEngine->IsOffersLoaded()) InitializeShopOffers();
    meta.SummonTab->RefreshPlayer();
    RefreshProductsEnabled();
}

// Takes the card out of the map only; from then on AddProduct is free to make a new one for the
// same product.
void ShopClient::RemoveProduct(const ProductId& product) {
    cards.Erase(product);
    RefreshProductsEnabled();                                               // it may have been the last of its kind
}

void ShopClient::RefreshProductsEnabled() {
    auto enable = [this](ProductGroup group, bool isOpen) {
        std::string name(GroupOf(group).Name);
        isOpen ? parts->ShopTab->HideShowEmptyGroup(name) : parts->ShopTab->DisableGroup(name);
    };
    // All groups are first shown or hidden by whether they have goods. The two that must be
    // unlocked come afterwards, because this pass would otherwise open them again: with the arena
    // locked, PvP energy is disabled even if it has cards.
    for (auto& group : goodsGroups) enable(group.Group, true);
    enable(ProductGroup::PvPEnergy, metagame.PvPEngine->PvPUnlocked());
    enable(ProductGroup::BossEnergy, player.GuildBossUnlocked());
}

// Reports each money product that has a card, on opening the page and on changing to the summon
// tab. Ids that the configuration doesn't have are passed over.
void ShopClient::TrackIAPs() const {
    for (auto& [id, card] : cards)
        if (auto product = conf.TryGetProduct(id); product && product->Type == ProductType::Money)
            game.Callbacks.Metrics().TrackActivityUIOffer(NameOf(product->Group), "", product->OfferType, product->OfferName);
}

// --- cards ---

std::string ShopClient::TemplateOf(const ProductData& product, OfferLayout layout) const {
    // Only the three offer groups go on to the choice by layout below; the rest ignore the layout.
    // ShopOfferLarge falls under default, so it gets the gems card if it gives gems and the bundle
    // card if not.
    switch (product.Group) {
    case ProductGroup::Chests: return "ShopUILayoutChest";
    case ProductGroup::Boost: return "ShopUILayoutBoost";
    case ProductGroup::Offer:
    case ProductGroup::ShopOffer:
    case ProductGroup::HeroCardOffer: break;
    default: return product.RewardGems > 0 ? "ShopUILayoutGems" : "ShopUILayoutBundle";
    }
    if (layout == OfferLayout::Small) return "ShopUILayoutShopOffer";
    if (layout == OfferLayout::DynamicEvent) return "EventOfferLayout";
    // An id of "Winter" asks for "ShopUILayoutWinter"; if the id is empty or content has no such
    // layout, the common offer card is used.
    auto own = "ShopUILayout" + product.PackTemplateId;                     // the server's word: only what content has
    return !product.PackTemplateId.empty() && world.The<Content>().Has(own) ? own : "ShopUILayoutOffer";
}

// Leaves exactly one ground active. An empty wish means "Paper", and the check for children
// ensures that there is a first one to fall back on.
static void ChooseGround(Object& card, const std::string& wanted) {         // one of several; the first when there is no such one
    auto grounds = card.Search("BG");
    if (!grounds || grounds->ChildCount() == 0) return;
    auto shown = grounds->Find(wanted.empty() ? "Paper" : wanted);
    if (!shown) shown = grounds->Child(0);
    for (auto& ground : grounds->Children()) ground->SetActive(ground == shown);
}

// The card is made in the workshop and the caller has to place it. It gets its own copy of the
// product, so the caller's needn't outlive it.
Object& ShopClient::InstantiateShopProduct(const ProductData& product, ShopBuyActionType action, OfferLayout layout) {
    auto& card = world.The<Content>().Make(TemplateOf(product, layout), world.Workshop);
    if (layout == OfferLayout::DynamicEvent) ChooseGround(card, product.PackTemplateId);
    ShopItem::Manner manner{.Buy = [this](auto& own) { meta.ShopPurchases->Buy(own); }, .Info = [this](auto& own) { meta.ShopPurchases->ShowInfo(own); }};
    // For Info both buttons open the details, so nothing is bought straight from such a card; for
    // Shortcut the buy button leads on to the goods instead.
    if (action == ShopBuyActionType::Info) manner.Buy = manner.Info;
    if (action == ShopBuyActionType::Shortcut) {
        manner.Buy = [this](auto& own) { meta.ShopPurchases->FollowShortcut(own); };
        manner.BuyLabel = "shop.view";
    }
    card.GetOrAdd<ShopItem>().Initialize(std::make_shared<const ProductData>(product), std::move(manner));
    return card;
}

// Both buttons run the given action, so a tap for information goes ahead with buying as well.
Object& ShopClient::InstantiateDialogProduct(const IInAppProduct& product, Action buy) {
    auto& card = world.The<Content>().Make("Shop/WantedCard", world.Workshop);
    auto call = [buy = std::move(buy)](auto&) { buy(); };
    card.GetOrAdd<ShopItem>().Initialize(std::make_shared<const ProductData>(product.Config()), {.Buy = call, .Info = call});
    return card;
}

// Makes a heading of its own instead of taking the one from Pattern, so that the title doesn't end
// up in the shared pattern. The caller places it.
Object& ShopClient::InstantiateShopBanner(const std::string& title) {
    auto& banner = world.The<Content>().Make("heading", world.Workshop);
    banner.InChildren<Text>(true)->SetText(title);
    return banner;
}

}
