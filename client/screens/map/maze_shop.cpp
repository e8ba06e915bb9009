/*
 * Fills the shop tab of the maze's window and passes purchases and requests for new goods on to
 * MazeShopEngine. Refresh reads the stock and pairs each offer with the grid child at the same
 * position; Buy later names the offer by that position. No stock is kept here: once the engine has
 * answered, the callbacks draw the tab again from what the engine then reports. The price of new
 * goods and the countdown have a path of their own, RefreshTimers, which Refresh runs as well.
 */
#include "client/screens/map/maze_shop.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/point_shop.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Bound to one grid child for a single pass of the loop in Refresh. The tap handlers outlive it,
// so they must not capture it.
struct MazeShop::Item : ViewOf<MazeShop::Item> {
    static inline const Strings Of{"MazeShopUILayout"};
    Link<Text> Name{*this, "Name"}, Amount{*this, "Amount"}, Price{*this, "PriceText"};
    Link<Image> Currency{*this, "Currency"};
    Link<Button> Card{*this, ""}, Buy{*this, "BuyButton"}, Info{*this, "infoButton"};
    Link<Object> Claimed{*this, "claimedOverlay"}, Hero{*this, "heroParent"}, Piece{*this, "heroPieceParent"}, Background{*this, "iconBackground"};
};

struct MazeShop::Parts : ViewOf<MazeShop::Parts> {
    static inline const Strings Of{"Pages/MazeShop"};
    Link<Button> SpeechBubble{*this, "SpeechBubble"}, RefreshButton{*this, "RefreshButton"};
    Link<Text> Speech{*this, "SpeechBubble/Text"}, MazePoints{*this, "OwnMazePoints"}, RefreshPrice{*this, "RefreshButtonPrice"},
        FreeRefreshTimer{*this, "FreeRefreshTimer"};
    Link<Object> GemIcon{*this, "PriceRow/Icon"}, Items{*this, "Items"};
};

MazeShop::MazeShop(MetaClient& client) : ClientBase(client, ScreenType::Maze), parts(Bound<Parts>()) {
    OnTap(*parts->SpeechBubble, [this] { Speak(); });
    OnTap(*parts->RefreshButton, [this] { AskForNewGoods(); });
}
MazeShop::~MazeShop() = default;

void MazeShop::Speak() {
    parts->Speech->SetText(metagame.GetRandomMazeShopSpeech());
    parts->SpeechBubble->Owner().GetOrAdd<Animator>().SetTrigger("Update");
}

// The stock may name a hero that is not there, or stem from an older configuration.
bool MazeShop::CanBeShown(const MazeShopData& offer) const {
    // An offer with neither a hero nor pieces has nothing to draw, so its cell stays hidden.
    if (offer.HeroDataIds.empty() && offer.HeroPieces.empty()) return false;
    HeroDataId hero;
    // A hero goes before pieces, in the same order as in Show. Only pieces of type Hero name a
    // hero; for the other types the id stays empty and the offer passes without a look at the
    // configuration.
    if (!offer.HeroDataIds.empty()) hero = offer.HeroDataIds.front();
    else if (!offer.HeroPieces.empty() && offer.HeroPieces.front()->Type == HeroPieceType::Hero) hero = offer.HeroPieces.front()->HeroDataId;
    // ShowHero and ShowPieces look the hero up with At, so this test has to come before them.
    if (hero.IsEmpty() || conf.heroes.Contains(hero)) return true;
    ClientLog.Error("The maze's shop sells {0}, whom nobody knows.", hero);
    return false;
}

void MazeShop::Refresh() {
    parts->MazePoints->SetText(player.MazePoints());
    RefreshTimers();
    auto offers = metagame.MazeShopEngine->GetMazeShopItems();
    auto& grid = *parts->Items;
    // Runs to the larger of the two counts: 5 offers on 3 children make two more cells, 3 offers
    // on 5 children hide the last two. The child count is read again on each pass because Make
    // adds to it.
    for (size_t i = 0; i < std::max(offers.size(), grid.ChildCount()); i++) {
        if (i == grid.ChildCount()) world.The<Content>().Make(Item::Of.front(), grid);
        // An offer that can't be shown still takes up its cell. Closing the gap would shift the
        // ones after it away from the index that the engine knows them by.
        bool isShown = i < offers.size() && CanBeShown(*offers[i]);
        grid.Child(i).SetActive(isShown);
        if (!isShown) continue;
        Item item;
        item.Bind(grid.Child(i));
        Show(*offers[i], int32_t(i), item);
    }
}

void MazeShop::RefreshTimers() {
    int32_t price = metagame.MazeShopEngine->GetRefreshPrice(), left = metagame.MazeShopEngine->GetMazeShopSecondsUntilFreeRefresh();
    // At a price of 0 the gem goes away and the button reads as free. AskForNewGoods draws the
    // line at the same place.
    parts->GemIcon->SetActive(price > 0);
    parts->RefreshPrice->SetText(price > 0 ? Format("{0}", price) : Localized("button.free"));
    // Switches the parent of the text, so what stands beside the timer there disappears with it.
    parts->FreeRefreshTimer->Owner().Parent()->SetActive(left > 0);
    std::string time = FormatToTime(metagame, left, true, false, Str::TimeFormat::TwoSignificant);
    parts->FreeRefreshTimer->SetText(Format(Localized("mazeshop.freein"), time));
}

// --- one of its goods ---

void MazeShop::Show(const MazeShopData& offer, int32_t index, Item& item) {
    // Cells are used again by later refreshes, so the figure and the handlers of the offer shown
    // before have to go first.
    for (auto* place : {&*item.Hero, &*item.Piece}) DespawnChildren(*place);
    for (auto* button : {&*item.Card, &*item.Info}) button->OnClick.Clear();
    if (!offer.HeroDataIds.empty()) ShowHero(offer.HeroDataIds.front(), item);
    else if (!offer.HeroPieces.empty()) ShowPieces(*offer.HeroPieces.front(), item);
    ShowMember(*item.Background, Rarity(offer.Stars));
    item.Currency->Sprite = "DarkToken";
    item.Price->SetText(offer.Price);
    bool isSold = metagame.MazeShopEngine->IsMazeShopItemPurchased(index);
    item.Claimed->SetActive(isSold);
    // Cleared for a sold offer too: it keeps its place under the overlay, but its button does
    // nothing.
    item.Buy->OnClick.Clear();
    if (!isSold) OnTap(*item.Buy, [this, index] { Buy(index); });
}

void MazeShop::ShowHero(const HeroDataId& hero, Item& item) {
    item.Hero->SetActive(true);
    item.Piece->SetActive(false);
    item.Amount->Owner().SetActive(false);
    item.Name->SetText(conf.heroes.At(hero).Name());
    // The card and the info button open the hero's window with availability, while the figure
    // added below opens it without.
    for (auto* button : {&*item.Card, &*item.Info})
        OnTap(*button, [this, hero] { meta.HeroInfo->OpenHeroInfo(hero, {.ShowAvailability = true}); });
    hub.HeroHandler->AddKind(*item.Hero, hero, [this, hero] { meta.HeroInfo->OpenHeroInfo(hero, {}); });
}

// The index is the numeric value of HeroPieceType, so the order must follow that enum, and a new
// type needs an entry here.
static constexpr const char* InfosOfPieces[] = {"MazeShop.HeroPieceInfo", "MazeShop.RandomHeroPieceInfo", "MazeShop.UniversalHeroPieceInfo",
                                                "MazeShop.RandomElementHeroPieceInfo"};        // by their type

void MazeShop::ShowPieces(const HeroPieceRewardData& pieces, Item& item) {
    item.Hero->SetActive(false);
    item.Piece->SetActive(true);
    item.Amount->Owner().SetActive(true);
    item.Amount->SetText(Format("x {0}", pieces.Count));
    bool isOfHero = pieces.Type == HeroPieceType::Hero;
    // Pieces of a certain hero are described by the hero's name, the others by the name of their
    // rarity. The element stays empty except for RandomElement.
    std::string of = isOfHero ? conf.heroes.At(pieces.HeroDataId).Name() : Localized(Format("rarity.{0}", Rarity(pieces.Stars)));
    std::string element = pieces.Type == HeroPieceType::RandomElement ? Localized(Format("element.{0}", pieces.Element)) : "";
    item.Name->SetText(PiecesName(metagame, pieces));
    // The handlers hold copies of the texts and the count, so a later tap needs neither the offer
    // nor the item view.
    for (auto* button : {&*item.Card, &*item.Info})
        OnTap(*button, [this, info = InfosOfPieces[size_t(pieces.Type)], of, element, count = pieces.Count] {
            hub.NotificationHandler->Send(NotificationDataId(info), {.Variables = {count, of, element}});
        });
    auto card = hub.HeroHandler->InstantiateHeroPieceLayout({pieces.Type, pieces.HeroDataId, pieces.Stars, pieces.Element});
    card->Owner().SetParent(*item.Piece);
    ScaleToParent(card->Owner());
}

// --- requests ---

void MazeShop::AskForNewGoods() {
    // The price at the moment of the tap picks the notice: below 1 the free one, otherwise the one
    // that is told the price. Both carry the same function, and the engine is asked for new goods
    // only when the notice calls it.
    int32_t price = metagame.MazeShopEngine->GetRefreshPrice();
    auto refresh = [this] {
        metagame.MazeShopEngine->Refresh([this] {
            hub.RefreshPlayerStats();
            Refresh();
        });
    };
    if (price < 1) hub.NotificationHandler->Send(NotificationDataId("MazeShop.RefreshFree"), {.Calls = {refresh}});
    else hub.NotificationHandler->Send(NotificationDataId("MazeShop.RefreshGems"), {.Variables = {price}, .Calls = {refresh}});
}

// Only the sounds depend on success. The redraw runs either way, so after a refused purchase the
// tab again shows what the engine holds.
void MazeShop::Buy(int32_t index) {
    metagame.MazeShopEngine->TryBuyItem(index, hub.ActionBlocker->Until([this](bool success) {
        if (success) {
            auto& audio = world.The<Audio>();
            audio.Play("UIReward", {.Variation = "Coins"});
            audio.Play("UIReward", {.Delay = 0.2f, .Variation = "Medium"});
        }
        meta.HeroesChanged();
        hub.MarkerManager->RefreshAllMarkers("Heroes");
        hub.RefreshPlayerStats();
        Refresh();
    }));
}

}
