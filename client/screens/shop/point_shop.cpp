/*
 * Fills a tab with goods sold for points and carries a purchase from the tap to the reward.
 * Derived shops describe their goods with HeroGood, PiecesGood, SummonGood or ItemGood and hand
 * them to Build in sections. Add turns each good into a Row with its card and its taps, and
 * ShowPrice writes what follows the player. A tap runs Buy, which calls the section's own
 * function; Celebrate comes only when that function has said yes.
 */
#include "client/screens/shop/point_shop.h"

#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/summon_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/input.h"
#include "platform/ui/text.h"

#include <list>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr int32_t MostStars = 6;

// One good on display. Three layouts share this view, so links that one of them may lack are
// Optional.
struct PointShop::Row : ViewOf<PointShop::Row> {
    // Add picks the layout by its index here: 0 for heroes, 1 for pieces, runes and items, 2 for
    // summons. A new order must be followed there.
    static inline const Strings Of{"Shop/PointHero", "Shop/PointRow", "Shop/PointSummon"};
    Link<Object> HeroCard{*this, "HeroCard", Optional}, Icon{*this, "Icon", Optional}, Stars{*this, "Stars", Optional};
    Link<Text> Name{*this, "Name", Optional}, Description{*this, "Description", Optional}, SeasonLimit{*this, "SeasonLimit"},
        Price{*this, "PriceText"};
    Link<Image> Currency{*this, "Currency"};
    Link<Button> BuyButton{*this, "BuyButton"}, InfoButton{*this, "HeroInfoButton", Optional};
    PointShop::Kind Kind{};
    PointShop::Good Good;
    int32_t Place = 0, Cost = 0;
    std::function<bool(int32_t)> Buy;
};

struct PointShop::Parts : View {
    explicit Parts(std::string list) : List(*this, std::move(list)) {}
    Link<UScrollList> List;
    // A list and not a vector, because the taps and the links keep the address of their row, which
    // must not move when another row is added.
    std::list<Row> Rows;
};

PointShop::PointShop(MetaClient& client, std::string list, std::string currency, ShopTab tab)
    : ClientBase(client, ScreenType::Shop), parts(std::make_unique<Parts>(std::move(list))), currency(std::move(currency)), tab(tab) {
    parts->Bind(screen->Owner());
    meta.ShopClient->TabOpened.Add(*this, [this](ShopTab opened) {          // a new season may have begun
        if (opened == this->tab) RefreshPlayer();
    });
}
PointShop::~PointShop() = default;

// Only prices and season limits are written anew; the goods themselves stay as Build made them.
void PointShop::RefreshPlayer() {
    for (auto& row : parts->Rows) ShowPrice(row);
}

// --- goods ---

struct PieceTexts { const char *Name, *Description; };
// The type's number is the index, so the entries must stand in the order of the enum. A number
// outside the table, such as 4, takes entry 0; a negative one does too, as it becomes huge when
// cast to size_t.
static const PieceTexts& TextsOf(HeroPieceType type) {
    static constexpr PieceTexts texts[] = {{"heropiece.specific", "shop.heropieces.specific.desc"},
                                           {"heropiece.random", "shop.heropieces.random.desc"},
                                           {"heropiece.universal", "shop.heropieces.universal.desc"},
                                           {"heropiece.random.element", "shop.heropieces.random.desc"}};
    return texts[size_t(type) < std::size(texts) ? size_t(type) : 0];
}
// Gives the hero's name or, for pieces that belong to no one hero, the word for their rarity. The
// hero must be in the configuration; PiecesGood makes sure of that before it asks.
static std::string OwnerOf(const Metagame& metagame, const HeroPieceRewardData& pieces) {
    if (pieces.Type == HeroPieceType::Hero) return metagame.Conf.heroes.At(pieces.HeroDataId).Name();
    return metagame.GetLocalization(Format("rarity.{0}", Rarity(pieces.Stars)));
}
static std::string ElementOf(const Metagame& metagame, const HeroPieceRewardData& pieces) {
    return pieces.Type == HeroPieceType::RandomElement ? metagame.GetLocalization(Format("element.{0}", pieces.Element)) : "";
}

// The text for the name gets the owner as {0} and the element as {1}. In the description of
// PiecesGood the count comes first, so there they are {1} and {2}. The element is empty unless the
// type is RandomElement.
std::string PiecesName(const Metagame& metagame, const HeroPieceRewardData& pieces) {
    return Format(metagame.GetLocalization(TextsOf(pieces.Type).Name), OwnerOf(metagame, pieces), ElementOf(metagame, pieces));
}

// Name and icon stay empty, since Add puts the hero's own card into the row.
PointShop::Good PointShop::HeroGood(const HeroDataId& hero) const {
    Good good{.Hero = hero, .Product = hero.StringValue()};
    good.Reward.HeroIds = {hero};
    return good;
}

// Yields nothing for pieces of a hero that the configuration doesn't know; Build then logs the
// place and passes it over. The other types name no hero and can't fail here.
std::optional<PointShop::Good> PointShop::PiecesGood(const HeroPieceRewardData& pieces) const {
    bool isOfHero = pieces.Type == HeroPieceType::Hero;
    if (isOfHero && !conf.heroes.Contains(pieces.HeroDataId)) return {};
    Good good{.Pieces = pieces, .Name = PiecesName(metagame, pieces), .Product = pieces.PieceString()};
    // This makes the round button appear and lead to the hero. Pieces of random heroes leave it
    // empty and so have no button.
    if (isOfHero) good.Hero = pieces.HeroDataId;
    good.Description =
        Format(Localized(TextsOf(pieces.Type).Description), pieces.Count, OwnerOf(metagame, pieces), ElementOf(metagame, pieces));
    good.Reward.HeroPieceRewards = {std::make_shared<HeroPieceRewardData>(pieces)};
    return good;
}

// Sets no reward, because Buy returns before Celebrate when the good is a summon.
PointShop::Good PointShop::SummonGood(Elements element) const {
    auto name = Localized(Format("element.{0}", element));
    return {.Icon = Format("{0}Summon", element),
            .Name = Str::ToTitleCase(Format(Localized("shop.elementsummon"), name)),
            .Product = Player::PvPShopProduct(element)};
}

// The id serves three times: as the picture, as the season's key and as the reward. An unknown id
// yields nothing.
std::optional<PointShop::Good> PointShop::ItemGood(const ItemDataId& id) const {
    auto* item = conf.items.Find(id);
    if (!item) return {};
    Good good{.Icon = id.StringValue(),
              .Name = item->Name(),
              .Description = item->Description(),
              .Stars = item->Stars,
              .Product = id.StringValue()};
    good.Reward.Items = {id};
    return good;
}

// --- the list ---

void PointShop::Build(std::vector<Section> sections) {
    auto& content = world.The<Content>();
    for (auto& section : sections) {
        if (section.Goods.empty()) continue;
        bool isGrid = section.Kind == Kind::Hero || section.Kind == Kind::Summon;
        auto& block = content.Make(isGrid ? "Shop/PointGrid" : "Shop/PointList", world.Workshop);
        block.Search("Heading")->InChildren<Text>(true)->SetText(Str::ToTitleCase(Localized(section.Banner)));
        parts->List->Add(block);
        // Goods and prices belong together by place. With 5 goods and 4 prices the mismatch is
        // logged and places 0 to 3 are still sold; surplus prices are passed over without a word.
        if (section.Prices.size() < section.Goods.size()) ShopLog.Error("{0}", section.Mismatch);
        for (size_t place = 0; place < std::min(section.Goods.size(), section.Prices.size()); place++) {
            // A good that can't be sold is skipped, but the later ones keep their own place: if 1
            // is missing, the next row still buys 2.
            if (section.Goods[place]) Add(section, place, *block.Search("Items"));
            else ClientLog.Error("The shop for {0} sells something unknown at {1}, place {2}.", currency, section.Banner, place);
        }
    }
}

// The place must hold a good and have a price, since both are read unchecked; the loop in Build
// sees to it.
void PointShop::Add(const Section& section, size_t place, Object& parent) {
    auto& row = parts->Rows.emplace_back();
    auto name = section.Kind == Kind::Hero ? Row::Of[0] : section.Kind == Kind::Summon ? Row::Of[2] : Row::Of[1];
    row.Bind(world.The<Content>().Make(name, parent));
    row.Kind = section.Kind;
    row.Good = *section.Goods[place];
    row.Place = int32_t(place);
    row.Cost = section.Prices[place];
    // The row keeps copies of the good and the function, as the sections are gone once Build
    // returns.
    row.Buy = section.Buy;
    row.Currency->Sprite = currency;
    if (row.Name) row.Name->SetText(row.Good.Name);
    if (row.Description) row.Description->SetText(row.Good.Description);
    if (row.Icon && !row.Good.Icon.empty()) row.Icon->GetOrAdd<Image>().Sprite = row.Good.Icon;
    if (row.Stars) {
        row.Stars->SetActive(row.Good.Stars > 0);
        RefreshStars(*row.Stars, row.Good.Stars, MostStars);
    }
    // HeroCard is Optional in the view, yet the layouts used for heroes and for pieces must have
    // it: it is used unchecked here and below.
    if (row.Kind == Kind::Hero) hub.HeroHandler->AddKind(*row.HeroCard, row.Good.Hero, {}, false);
    if (row.Good.Pieces) {
        auto& pieces = *row.Good.Pieces;
        auto card = hub.HeroHandler->InstantiateHeroPieceLayout({pieces.Type, pieces.HeroDataId, pieces.Stars, pieces.Element});
        card->Owner().SetParent(*row.HeroCard);
        ScaleToParent(card->Owner());
    }
    if (row.InfoButton) {
        row.InfoButton->Owner().SetActive(!row.Good.Hero.IsEmpty() || !row.Good.Info.empty());
        OnTap(*row.InfoButton, [this, &row] {
            // Info text goes before the hero, so a good that has both opens the text.
            if (row.Good.Info.empty()) meta.HeroInfo->OpenHeroInfo(row.Good.Hero, {.ShowAvailability = true});
            else hub.InfoClient->InstantiateInfo(InfoDataId(row.Good.Info), row.InfoButton->Owner());
        });
    }
    OnTap(*row.BuyButton, [this, &row] { Buy(row); });
    ShowPrice(row);
}

// With a limit of 3 and 1 bought, 2 are left and the cost is shown. With 3 bought none are left:
// the currency disappears and the price gives way to the sold-out text. A limit of 0 also leaves
// 0, which is why isSoldOut asks for a limit first. Shops that set limits must override
// BoughtThisSeason, whose base version returns 0.
void PointShop::ShowPrice(Row& row) {
    int32_t limit = row.Good.SeasonLimit, left = limit - (limit > 0 ? BoughtThisSeason(row.Good.Product) : 0);
    bool isSoldOut = limit > 0 && left < 1;
    row.SeasonLimit->Owner().SetActive(limit > 0);
    row.SeasonLimit->SetText(Format(Localized("pvpshop.seasonlimit"), left));
    row.Currency->Owner().SetActive(!isSoldOut);
    row.Price->SetText(isSoldOut ? Localized("pvpshop.seasonlimit.max") : Format("{0}", row.Cost));
}

// --- a purchase ---

void PointShop::Buy(const Row& row) {
    auto& input = world.The<Input>();
    input.IgnoreSecondTap();                                                // it is bought at once, and once is enough
    input.DelaySecondTap();
    if (row.Kind == Kind::Summon) {                                         // the summon's answer lets the player act again
        // The block is stored before row.Buy runs, so that an answer arriving during the call
        // already finds it. If the purchase is refused, PendingSummon is emptied at once instead.
        meta.SummonClient->PendingSummon = hub.ActionBlocker->Block();
        if (row.Buy(row.Place)) hub.RefreshPlayerStats();
        else meta.SummonClient->PendingSummon = {};
        return;
    }
    // The row is held by reference, which stays good after this call returns, as rows are not
    // removed from the list while the shop lives.
    auto buy = [this, &row] { if (row.Buy(row.Place)) Celebrate(row); };
    // Heroes and runes go through the hub's connection check first; pieces and items are bought
    // directly.
    if (row.Kind == Kind::Hero || row.Kind == Kind::Rune) hub.VerifyServerConnectionAndDoAction(buy);
    else buy();
}

// Heroes and pieces get the bigger fanfare, its second sound 0.2 seconds after the first. Runes
// and items share the smaller one, and a rune adds its binding sound.
void PointShop::Celebrate(const Row& row) {
    auto& audio = world.The<Audio>();
    if (row.Kind == Kind::Hero || row.Kind == Kind::Pieces) {
        audio.Play("UIReward", {.Variation = "Coins"});
        audio.Play("UIReward", {.Delay = 0.2f, .Variation = "Medium"});
    } else {
        if (row.Kind == Kind::Rune) audio.Play("RuneHandle", {.Variation = "Bind"});
        audio.Play("UIReward", {.Variation = "Small"});
        audio.Play("CollectLoot", {.Volume = 0.7f, .Delay = 0.2f});
    }
    if (row.Kind == Kind::Hero) meta.HeroesChanged();
    hub.MarkerManager->RefreshAllMarkers();
    hub.RefreshPlayerStats();
    meta.RewardIconSelect->Instantiate(row.Good.Reward, true);
}

}
