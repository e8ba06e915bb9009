/*
 * Fills a product's card from its data and keeps it current. Initialize binds the layout's parts,
 * writes what stays the same, hooks up the taps and ends with RefreshStatus and RefreshOffer,
 * which show what depends on the player. Update repeats the offer's part and takes down cards of
 * the groups ShopOffer and HeroCardOffer once the offer is over or its limit is full. What a tap
 * does comes from outside, in the Manner. RefreshStatus reads the product without a check, so
 * Initialize has to come first.
 */
#include "client/screens/shop/shop_item.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/product_offer_end_timer.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/game/store.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/shop/offer_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/onlooker.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

std::string PriceOf(const Metagame& metagame, const ProductData& product) {
    if (product.Type != ProductType::Money && product.Type != ProductType::Test) return Format("{0}", product.PriceGems);
    // The product's own store entry wins; the shop engine is asked only when it has none.
    auto sold = product.InAppProduct ? product.InAppProduct : metagame.ShopEngine->GetInAppProduct(product.Id);
    return sold ? sold->FormattedPrice() : "n/a";
}

// Each link is Optional, so one class can fill layouts with different parts. Code that uses a link
// directly has to test it first, unless it goes through Show or Write.
struct ShopItem::Parts : View {
    Link<Text> Name{*this, "Name", Optional}, Description{*this, "Description", Optional}, SecondaryDescription{*this, "SecondaryDescription", Optional},
        Price{*this, "PriceText", Optional}, NormalAmount{*this, "NormalAmount", Optional}, OneTimeAmount{*this, "OneTimeAmount", Optional},
        TotalValue{*this, "TotalValue", Optional}, Limit{*this, "OfferLimit", Optional};
    Link<Object> OneTimeOffer{*this, "OneTimeOffer", Optional}, DailyGems{*this, "DailyGems", Optional}, ValueLine{*this, "TotalValue/Line", Optional},
        Items{*this, "Items", Optional}, Heroes{*this, "Heroes", Optional}, TimerPlace{*this, "OfferTimer", Optional};
    Link<Image> Icon{*this, "Icon", Optional}, Currency{*this, "Currency", Optional};
    // The same object as TimerPlace: that link switches it on and off, this one reaches the
    // component that counts.
    Link<ProductOfferEndTimer> Timer{*this, "OfferTimer", Optional};
    Link<Button> BuyButton{*this, "BuyButton", Optional}, Card{*this, "", Optional};
    Links<Button> InfoButtons{*this, "InfoButton", Optional};
    // Layouts without a buy button are tapped as a whole. One of the two has to exist, since the
    // result is dereferenced unchecked.
    Button& Purchase() const { return BuyButton ? *BuyButton : *Card; }
};

template<class T>
static void Show(const Link<T>& part, bool isShown) {
    // A layout without this part has nothing to switch.
    if (!part) return;
    if constexpr (std::same_as<T, Object>) part->SetActive(isShown);
    else part->Owner().SetActive(isShown);
}
static void Write(const Link<Text>& part, const std::string& text) {
    if (part) part->SetText(text);
}

ShopItem::ShopItem() : parts(std::make_unique<Parts>()) {}
ShopItem::~ShopItem() = default;
void ShopItem::RegisterTypes(Types& types) {
    types.Add<ShopItem>("ShopItem");
    types.Add<ProductOfferEndTimer>("ProductOfferEndTimer").Field("Text", &ProductOfferEndTimer::Text).Field("TimeFormat", &ProductOfferEndTimer::TimeFormat);
}
ClientHandler& ShopItem::Hub() const { return *ClientHandler::Of(World()); }

void ShopItem::Initialize(Product newProduct, Manner newManner) {
    product = std::move(newProduct);
    manner = std::move(newManner);
    // No real count is -1, so RefreshOffer writes the limit afresh even when the card is given
    // another product.
    shownPurchases = -1;
    // Until this has run the links lead nowhere, so it comes before the first Write.
    parts->Bind(Owner());
    auto description = product->Description(), secondary = product->SecondaryDescription();
    Write(parts->Name, product->Name());
    // Gem packs without a text of their own show their number of gems instead.
    Write(parts->Description, description.empty() && product->Group == ProductGroup::Gems ? Format("{0}", product->RewardGems) : description);
    Show(parts->SecondaryDescription, !secondary.empty());
    Write(parts->SecondaryDescription, Format(secondary, product->Days));
    Write(parts->NormalAmount, Format("{0}", product->RewardGems));
    // The first purchase is shown with double gems: a pack of 100 reads 200 here and 100 in
    // NormalAmount.
    Write(parts->OneTimeAmount, Format("{0}", product->RewardGems * 2));
    Show(parts->DailyGems, product->DailyGemReward > 0);
    ShowHeroes();
    ShowRewards();
    ShowValue();
    ShowPrice();
    ShowPicture();
    Show(parts->TimerPlace, product->IsOffer());
    if (parts->Timer) parts->Timer->Show(product);
    // Buys at once if the price can be read, if the layout has no price, or if no list could
    // scroll to it. Otherwise this tap only centers the card, and it takes another one to buy.
    OnTap(parts->Purchase(), [this] {
        // Looked up at the tap and not earlier, because a card may get its parent only after
        // Initialize.
        auto list = Owner().InParents<UScrollList>();
        bool isPriceSeen = !parts->Price || Onlooker(World()).IsWithinReach(parts->Price->Owner());
        if (isPriceSeen || !list) return manner.Buy(product);
        World().The<Input>().IgnoreSecondTap();                             // it would buy while the price is on its way
        list->CenterTo(Owner());                                            // nobody pays what he can't read
    });
    for (auto& button : parts->InfoButtons) OnTap(*button, [this] { manner.Info(product); });
    RefreshStatus();
    RefreshOffer();
}

// --- what it costs, and what it is worth ---

void ShopItem::ShowPrice() {
    auto& metagame = Hub().Game.Metagame();
    Show(parts->Currency, product->Type == ProductType::Gems);
    switch (product->Type) {
    case ProductType::Money:
    // Manner.BuyLabel replaces the price only for these two types; prices in gems ignore it.
    case ProductType::Test: return Write(parts->Price, manner.BuyLabel.empty() ? PriceOf(metagame, *product) : metagame.GetLocalization(manner.BuyLabel));
    case ProductType::Gems: return Write(parts->Price, PriceOf(metagame, *product));
    case ProductType::Offerwall: return Write(parts->Price, metagame.GetLocalization("shop.offerwall.open"));
    }
    // Reached only by a type without a case above, as each case returns.
    ShopLog.Error("Unknown product type: {0}", int32_t(product->Type));
}

void ShopItem::ShowValue() {
    Show(parts->TotalValue, !product->OfferValue.empty());
    // The engine is asked only when there is a value and a place to show it.
    if (!parts->TotalValue || product->OfferValue.empty()) return;
    auto& metagame = Hub().Game.Metagame();
    auto value = metagame.OfferEngine->GetOfferValue(*product);             // another product's price is struck through
    // A comparison comes as finished text, anything else as the key of a localized one.
    parts->TotalValue->SetText(value.ProductComparison ? value.Text : metagame.GetLocalization(value.Text));
    Show(parts->ValueLine, value.ProductComparison);
}

void ShopItem::ShowPicture() {
    if (!parts->Icon) return;
    bool isThere = !product->VisualId.empty();
    // While the image isn't there the card shows the gift. The callback runs this method again to
    // put the picture in, and the Ref keeps it from touching a card that was destroyed in the
    // meantime.
    if (product->VisualIdIsURL)
        isThere = Hub().MetaClient->TryLoadImageFromUrl(product->VisualId, [own = Ref<ShopItem>(*this)] {
            if (own) own->ShowPicture();
        });
    parts->Icon->Sprite = isThere ? product->VisualId : "Gift";
}

// --- what it holds ---

struct ShopItem::Reward {
    std::string Sprite, Amount, Info;
    std::vector<Value> Variables;
    Color Tint;
};

// Lists the contents in the order in which the slots appear, so moving a line here moves the icon
// on the card.
std::vector<ShopItem::Reward> ShopItem::Rewards() const {
    auto& metagame = Hub().Game.Metagame();
    auto& all = *product;
    std::vector<Reward> rewards;
    // Drops amounts of zero or less, so callers needn't check them. The sign goes before the
    // number: 3 loot tickets read "x3", 50 gems just "50".
    auto add = [&](const std::string& sprite, int64_t amount, const std::string& info, const char* sign = "", std::vector<Value> variables = {}) {
        if (amount > 0) rewards.push_back({sprite, Format("{0}{1}", sign, amount), info, std::move(variables)});
    };
    add("Gem", all.RewardGems, "GemsUsed");
    add("Energy", all.RewardEnergy, "PlayerEnergy");
    add("ChaosEnergy", all.RewardBossEnergy, "ChaosEnergy");
    add("PvPEnergy", all.RewardPvPEnergy, "PvPEnergy");
    add("Ticket", all.RewardLootTickets, "LootTicketsUsed", "x");
    add("RareSummon", all.RewardRareSummons, "RareSummon", "x");
    add("Gold", all.RewardCredits, "GoldUsed");
    for (auto& scroll : all.RewardScrolls) add(Format("Scroll_{0}_{1}", scroll.Type, scroll.Element), scroll.Count, "Scrolls");
    for (auto& item : all.RewardItems) add(item.Id.StringValue(), item.Count, Format("Potions {0}", item.Id));
    add("WaterShard", all.RewardRuneShards, "RuneShardsUsed");
    add("SoulShard", all.RewardSoulShards, "SoulShardsUsed");
    for (auto& symbol : all.RewardRuneSymbols) add(Format("RuneIcon{0}", symbol.Type), symbol.Count, "RuneSymbolUsed");
    for (auto& essence : all.RewardRuneEssences) {
        add("WhiteEssence", essence.Count, "RuneEssenceUsed");
        // The tint belongs to the entry just added. With a count of 0 nothing was added, and
        // back() would color another reward or read an empty list.
        if (essence.Count > 0) rewards.back().Tint = EssenceToColor(essence.Type);
    }
    // Keys of a type the configuration doesn't know have no icon to look up and are left out.
    for (auto& key : all.RewardPortalKeys)
        if (metagame.Conf.portalKeys.Contains(key.Type)) add(metagame.Conf.portalKeys.At(key.Type).IconId, key.Count, "PortalKeysUsed");
    // Points count only if the engine finds their event, which supplies the icon and the title for
    // the explanation.
    for (auto& points : all.DynamicEventPoints)
        if (auto event = metagame.DynamicEventEngine->TryGetEvent(points->EventId))
            for (auto& kind : points->Points)
                add(event->CurrencyIcon.empty() ? "EventShopIcon1" : event->CurrencyIcon, kind->Amount, "DynamicEventCurrencyUsed", "", {event->Title});
    // Pieces of a certain hero show its portrait and name, others a picture by rarity. If the
    // configuration lacks the hero, the rarity stands in for the name.
    for (auto& piece : all.RewardHeroPieces) {
        bool isOfHero = piece->Type == HeroPieceType::Hero;
        auto* hero = metagame.Conf.heroes.Find(piece->HeroDataId);
        add(isOfHero ? Format("{0}_Portrait", PortraitOf(metagame, piece->HeroDataId)) : Format("{0}Piece", Rarity(piece->Stars)), piece->Count,
            isOfHero ? "HeroPiece.Specific" : Format("HeroPiece.{0}", piece->Type), "",
            {isOfHero && hero ? hero->Name() : LocalizedRarity(piece->Stars), LocalizedElement(piece->Element)});
    }
    return rewards;
}

void ShopItem::ShowRewards() {
    if (!parts->Items) return;
    // Clears the slots of an earlier call, which would otherwise stay beside the new ones.
    DespawnChildren(*parts->Items);
    for (auto& reward : Rewards()) {
        // The template needs an Icon, a Piece and an Amount; the results of Search are used
        // unchecked.
        auto& slot = World().The<Content>().Make("Shop/Reward", *parts->Items);
        auto& icon = slot.Search("Icon")->GetOrAdd<Image>();
        icon.Sprite = reward.Sprite;
        icon.Color = reward.Tint;
        slot.Search("Piece")->SetActive(reward.Info == "HeroPiece.Specific");        // else twenty pieces look like twenty heroes
        slot.Search("Amount")->GetOrAdd<Text>().SetText(reward.Amount);
        auto& explanation = slot.GetOrAdd<InfoButton>();
        explanation.SetInfoId(reward.Info);
        explanation.DescriptionVariables = std::move(reward.Variables);
    }
}

void ShopItem::ShowHeroes() {
    if (!parts->Heroes) return;
    DespawnChildren(*parts->Heroes);
    auto& hub = Hub();
    auto& metagame = hub.Game.Metagame();
    // Counts equal heroes, so that two of the same make one card with "x2". Ids missing from the
    // configuration are skipped and may leave the map empty, which hides the place and shows the
    // icon.
    OrderedMap<HeroDataId, int32_t> heroes;
    for (auto& id : product->RewardHeroes)
        if (metagame.Conf.heroes.Contains(id)) heroes[id]++;
    parts->Heroes->SetActive(!heroes.Empty());
    Show(parts->Icon, heroes.Empty());                                      // they stand in its place
    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(metagame);
    callbacks->IsStarsActive = callbacks->IsElementActive = [](auto&) { return true; };
    // Captures the hub and not the card, so the callback doesn't depend on this ShopItem.
    callbacks->OnClick = [&hub](auto& id, Object& card) { hub.MetaClient->HeroInfo->Explain(HeroDataId(id.StringValue()), card); };
    for (auto& [id, count] : heroes) {
        auto& slot = World().The<Content>().Make("Shop/RewardHero", *parts->Heroes);
        auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
        card->ResetHeroLayoutSmall(id, id, true, callbacks);
        card->Owner().SetParent(*slot.Search("HeroCard"));
        ScaleToParent(card->Owner());
        slot.Search("Amount")->SetActive(count > 1);
        slot.Search("Amount")->GetOrAdd<Text>().SetText(Format("x{0}", count));
    }
    static constexpr float room = 140, cardWidth = 116;                     // beside what the offer says
    float scale = ShrinkToFit(*parts->Heroes, heroes.Size(), room / cardWidth, 1);
    // The width is divided by the scale so that it comes out at 140 once scaled: at 0.5 it is set
    // to 280, and half of that is 140 again.
    if (heroes.Size() > 1) parts->Heroes->SetW(room / scale);
}

// --- what changes ---

void ShopItem::RefreshStatus() {
    auto& player = Hub().Game.Player();
    // Counts as first until the player's records hold a purchase of this id.
    bool isFirst = product->HasOneTimeOffer && player.GetPurchaseCount(product->Id.StringValue()) == 0;
    // The description makes way only if the layout has a OneTimeOffer to take its place; otherwise
    // the card would lose its text.
    Show(parts->Description, !isFirst || !parts->OneTimeOffer);
    Show(parts->OneTimeOffer, isFirst);
    parts->Purchase().Interactable = CanBeBought();
    if (product->IsSubscription()) ShowSubscription();
}

// An offer has to be active, and a subscription can't be bought again while it runs. RefreshStatus
// and RefreshOffer both ask here, so the button follows one rule.
bool ShopItem::CanBeBought() const {
    auto& game = Hub().Game;
    if (product->IsOffer() && !game.Metagame().OfferEngine->IsOfferActive(*product)) return false;
    return !product->IsSubscription() || !game.Player().HasActiveSubscription(product->Id.StringValue());
}

void ShopItem::ShowSubscription() {
    auto& player = Hub().Game.Player();
    if (!parts->SecondaryDescription) return;
    auto& metagame = Hub().Game.Metagame();
    auto subscriptions = player.GetSubscriptions();
    auto own = std::ranges::find_if(subscriptions, [this](auto& status) { return status->ItemId == product->Id.StringValue(); });
    // Without a running subscription the line goes back to the selling text. The test for end()
    // also guards the dereference below.
    if (own == subscriptions.end() || !player.HasActiveSubscription(product->Id.StringValue()))
        return Write(parts->SecondaryDescription, Format(product->SecondaryDescription(), product->Days));
    // Each redeemed unit lasts one day: 30 units redeemed two and a half days ago leave 27.5 days.
    int64_t left = TimeOf((*own)->DateRedeemed) + (*own)->Count * DayMs - Hub().Game.Clock.MillisecondsSinceEpoch();
    // Whole days are rounded down, so 27.5 reads "27". On the last day a product with daily gems
    // says "1" and others "< 1"; at zero or below it is "0".
    auto days = left >= DayMs ? Format("{0}", left / DayMs) : left <= 0 ? "0" : product->DailyGemReward > 0 ? "1" : "< 1";
    // Initialize hides this part when the product has no secondary description, so it has to be
    // switched on again.
    parts->SecondaryDescription->Owner().SetActive(true);
    parts->SecondaryDescription->SetText(Format(metagame.GetLocalization("shop.subscriptiondaysremaining"), days));
}

void ShopItem::RefreshOffer() {
    if (!product->IsOffer()) return Show(parts->Limit, false);
    auto& metagame = Hub().Game.Metagame();
    auto& player = Hub().Game.Player();
    // Repeated with each Update, so the button goes dead when the offer ends while the card is on
    // screen.
    parts->Purchase().Interactable = CanBeBought();
    int32_t purchases = player.GetShopOfferPurchaseCount(product->Id);
    Show(parts->Limit, product->ShopOfferLimit > 0);
    // Update comes here again and again, so the text is made only when the count has changed. With
    // a limit of 3 and one purchase the numbers are 2 and 3.
    if (std::exchange(shownPurchases, purchases) != purchases)
        Write(parts->Limit, Format(metagame.GetLocalization("shopoffer.limit"), product->ShopOfferLimit - purchases, product->ShopOfferLimit));
}

void ShopItem::Update() {
    // A card may be updated before Initialize has given it a product.
    if (!product) return;
    RefreshOffer();
    // Cards of other groups stay where they are; for them RefreshOffer only locks the button.
    if (product->Group != ProductGroup::ShopOffer && product->Group != ProductGroup::HeroCardOffer) return;
    auto& game = Hub().Game;
    if (game.Metagame().OfferEngine->IsOfferActive(*product) && !game.Player().IsOfferLimitFull(product->Id)) return;
    auto& meta = *Hub().MetaClient;
    auto ended = product;                                                   // the first call may destroy this card
    // Becomes empty if DismissOffer has already destroyed the card, so it isn't destroyed twice.
    Ref<Object> own(Owner());
    meta.ShopOffers->DismissOffer(ended->Id);
    if (own) own->Destroy();
    // Uses only the locals from here on, because this object may be gone. Only the group ShopOffer
    // is also reported to the shop's list.
    if (ended->Group == ProductGroup::ShopOffer) meta.ShopClient->RemoveProduct(ended->Id);
}

}
