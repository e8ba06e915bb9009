/*
 * Runs the heroes page, where one list of cards serves browsing, party editing and selling. The
 * sale mode is the flag kept here, while party editing is asked of PartyEditor whenever it
 * matters. Cards read both through callbacks, so a change of mode needs a redraw and not a new
 * list; RefreshSale ends in ShowTools, and that in RefreshCards. ShowPage and LeavePage frame a
 * visit and look after the marks of new heroes and the hold on the page. A sale runs from
 * EnableHeroSell over taps into the choice to AskToSell and Sell, after which EnableHeroSellButton
 * unlocks the button and DisableHeroSell ends the mode.
 */
#include "client/screens/heroes/hero_collection.h"

#include "client/screens/arena/fort.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/hero_drag_list.h"
#include "client/screens/heroes/hero_filter.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroCollection::Parts : ViewOf<HeroCollection::Parts> {
    static inline const Strings Of{"Pages/HeroCollection"};
    Link<HeroCollectionList> HeroList{*this, "HeroList"};
    Link<Object> SellInfo{*this, "SellInfo"}, SellHint{*this, "SellHint"}, SellTooMany{*this, "SellTooMany"}, Gain{*this, "Gain"},
        Navigation{*this, "Navigation"}, ReadyBar{*this, "ReadyBar"}, PartyPanel{*this, "PartyPanel"};
    Link<Text> HeroCount{*this, "HeroCount"}, SellHeroCount{*this, "SellHeroCount"}, SellGain{*this, "SellGain"}, SellText{*this, "ConfirmSellButton/Text"};
    Link<Button> SellButton{*this, "SellButton"}, ConfirmSellButton{*this, "ConfirmSellButton"},
        CancelSellButton{*this, "CancelSellButton"}, PartyEditButton{*this, "PartyEditButton"},
        QuestButton{*this, "Navigation/QuestButton"};
    Link<Animator> Clips{*this, "MainContent"};
};

void HeroCollection::RegisterTypes(Types& types) {
    HeroFilter::RegisterTypes(types);
    HeroCollectionList::RegisterTypes(types);
    types.Add<HeroDragList, DragableList>("HeroDragList");
    types.Add<HeroScrollList, SnapList>("HeroScrollList");
}

HeroCollection::HeroCollection(MetaClient& client) : ClientBase(client, ScreenType::HeroCollection), parts(Bound<Parts>()), sale(metagame) {
    OnTap(*parts->SellButton, [this] { EnableHeroSell(); });
    OnTap(*parts->ConfirmSellButton, [this] { AskToSell(); });
    OnBack(*parts->CancelSellButton, 100, [this] { DisableHeroSell(); });
    OnTap(*parts->QuestButton, [this] { meta.Reinforcements->EnterDungeon(); });
    hub.NotificationHandler->HeroesAsked.Add(*this, [this] { GoToHeroCollection(); });
    meta.HeroesChanged.Add(*this, [this] { RefreshCards(); });
    // Counts by the engine's flag and not by the unseen list, so this marker can clear when the
    // page opens while the cards keep their marks. It stays at 0 until the tutorial is finished.
    hub.MarkerManager->Add("Heroes", [this] {
        if (player.GetTutorialStage() != TutorialStage::Finished) return 0;
        return int32_t(std::ranges::count_if(player.HeroCollection().CollectedHeroes(), [this](auto& id) { return metagame.HeroEngine->GetHero(id).IsNew; }));
    });
    hub.MarkerManager->Add("HeroesFull", [this] {
        auto& own = player.HeroCollection();
        // Either 1 or 0, and already 1 when exactly full: 100 heroes of 100 raise the marker, 99
        // do not.
        return int32_t(own.CollectedHeroCount() >= own.CollectionLimit());
    });
    // A sale does not outlive its screen. DisableHeroSell returns at once when none is going on,
    // so it can be called from several places.
    screen->Disabled.Add(*this, [this] { DisableHeroSell(); });
    screens.OnScreenChanged.Add(*this, [this](ScreenType now) {             // on the way into a battle: whoever is found there is new
        if (now == ScreenType::Reinforcements || now == ScreenType::Loading) LeavePage();
    });
    FillList();
    RefreshSale();
}
HeroCollection::~HeroCollection() = default;

// --- ways here ---

bool HeroCollection::LeadsToBattle() const { return player.GetTutorialStage() == TutorialStage::FirstDungeon; }

void HeroCollection::GoToHeroCollection() {
    // The type is set before the tab opens, because ShowPage has PartyEditor load its party.
    meta.PartyEditor->SetType(PartyType::Normal);
    meta.Navigation->OpenTab(MainMenuPage::Heroes);
    ShowTools();
    screens.GoToScreen(ScreenType::MainMenuNavigation);
    // The tutorial slide is opened only when no window is up.
    if (screens.CurrentWindowScreen() == ScreenType::None) meta.TutorialClient->OpenSlide(TutorialSlideDataId("PartyEdit"));
}

// New heroes keep their mark while the player looks at them, although they count as seen from now on.
void HeroCollection::ShowPage() {
    // The ids must be gathered before SetAllHeroesSeen below, which would leave no new ones to
    // find. This happens just on the change from hidden to shown, so a repeated call during one
    // visit keeps the marks already gathered.
    if (!std::exchange(isShown, true))
        for (auto& id : player.HeroCollection().CollectedHeroes())
            if (metagame.HeroEngine->GetHero(id).IsNew) unseen.push_back(id);
    metagame.HeroEngine->SetAllHeroesSeen();
    hub.MarkerManager->RefreshAllMarkers("Heroes");
    InitHeroCollection();
    meta.PartyEditor->LoadParty();
    // Outside the first dungeon stage an empty hold is assigned, which also drops one left from an
    // earlier call.
    page = LeadsToBattle() ? meta.Navigation->KeepPage() : Hold();
}

void HeroCollection::LeavePage() {
    // Battle screens can come up when this page was not open, and then there is nothing to undo.
    // The flag is already false when ShowTools runs at the end, so leaving does not touch the
    // navigation.
    if (!std::exchange(isShown, false)) return;
    DisableHeroSell();
    // Cleared before ShowTools redraws the cards, so their marks vanish with that redraw.
    unseen.clear();
    // Repeated on leaving, for heroes who arrived during the visit.
    metagame.HeroEngine->SetAllHeroesSeen();
    hub.MarkerManager->RefreshAllMarkers("Heroes");
    page = {};
    ShowTools();
}

// --- the list ---

void HeroCollection::FillList() {
    // The heroes are passed as a function, which the list calls whenever it populates, so a plain
    // refresh picks up heroes who came or went.
    parts->HeroList->Init({.GetHeroes = [this] { return player.HeroCollection().CollectedHeroes(); },
                           .Callbacks = Callbacks(),
                           .AddEmpties = true,
                           .ShowLimitIncrease = [this] {
                               // No room is offered during the tutorial, nor while a party is
                               // being edited.
                               return player.GetTutorialStage() == TutorialStage::Finished && !meta.PartyEditor->EditingParty();
                           },
                           .OnLimitIncrease = [this] { AskForMoreRoom(); }});
}

void HeroCollection::InitHeroCollection() {
    FillList();
    RefreshHeroCollection();
    meta.Fort->InitPvPHeroCollection();
}

// Offers are updated before the shop's products are redrawn and the markers counted, so that both
// can reflect the new offers.
void HeroCollection::RefreshHeroCollection() {
    RefreshCards();
    metagame.OfferEngine->UpdateOffers();
    meta.ShopClient->RefreshProducts();
    hub.MarkerManager->RefreshAllMarkers();
}

void HeroCollection::RefreshCards() {
    parts->HeroList->Refresh();
    ShowCount();
}

// The list also holds rows for filtered heroes, empty places and the limit. Their source is of
// another type, so the cast gives null and they are skipped.
std::vector<HeroId> HeroCollection::ShownHeroes() const {
    std::vector<HeroId> heroes;
    for (auto& element : parts->HeroList->GetElements())
        if (auto* id = std::any_cast<HeroId>(&element->source)) heroes.push_back(*id);
    return heroes;
}

std::string HeroCollection::CountText() const {
    auto& own = player.HeroCollection();
    auto text = Format("({0}/{1})", own.CollectedHeroCount(), own.CollectionLimit());
    // Coloured only beyond the limit: 100 of 100 stays plain, although the HeroesFull marker is
    // already up, and 101 of 100 is coloured.
    return own.CollectedHeroCount() > own.CollectionLimit() ? InAmountColor(false, text) : text;
}
void HeroCollection::ShowCount() { parts->HeroCount->SetText(CountText()); }

void HeroCollection::MarkHeroSeen(const HeroId& hero) {
    // Nothing erased means the hero had no mark, and the redraw of markers and cards is spared.
    if (std::erase(unseen, hero) == 0) return;
    metagame.HeroEngine->SetHeroSeen(hero);
    hub.MarkerManager->RefreshAllMarkers("Heroes");
    RefreshCards();
}
bool HeroCollection::IsNew(const HeroId& hero) const { return std::ranges::count(unseen, hero) > 0; }

std::shared_ptr<HeroLayoutCallbacks> HeroCollection::OwnCards() const {
    auto cards = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    cards->GetElementState = [this](auto& id) { return IsChosenForSale(AsHero(id)) ? ElementStates::Selected : ElementStates::Normal; };
    // The engine is held by reference and the other callbacks hold this page, so both must outlive
    // the cards that use them.
    cards->MarkerCount = [&rules = *metagame.HeroEngine](auto& id) {
        auto own = AsHero(id);
        // A hero is not counted as a sacrifice for itself.
        return rules.HeroMarkerCount(own, [&](auto& other, auto type) { return other != own && rules.IsValidSacrifice(other, type); });
    };
    return cards;
}

std::shared_ptr<HeroLayoutCallbacks> HeroCollection::Callbacks() {
    auto callbacks = OwnCards();
    auto& party = *metagame.PartyEngine;
    // Heroes count as fallen only while a party is edited; at other times each card's maze state
    // is Normal.
    auto isFallen = [this, &party](const QorId& id) {
        return meta.PartyEditor->EditingParty() && party.IsDead(AsHero(id), meta.PartyEditor->Type());
    };
    callbacks->IsPartySizeActive = [this](auto&) { return meta.PartyEditor->EditingParty(); };
    callbacks->IsNew = [this](auto& id) { return IsNew(AsHero(id)); };
    callbacks->IsInUse = [this](auto& id) { return IsInUse(AsHero(id)); };
    callbacks->GetInUseText = [this](auto& id) { return Localized(InUseText(AsHero(id))); };
    callbacks->GetPartyText = [this](auto& id) { return PartyText(AsHero(id)); };
    callbacks->GetMazeState = [this, &party, isFallen](auto& id) {
        if (!isFallen(id)) return MazeHeroState::Normal;
        // Being revived is a state within being dead: a dead hero without a revival is Dead, one
        // with a revival under way is Reviving, and one whose revival is complete is Revived.
        if (!party.IsReviving(AsHero(id), meta.PartyEditor->Type())) return MazeHeroState::Dead;
        return party.IsRevived(AsHero(id), meta.PartyEditor->Type()) ? MazeHeroState::Revived : MazeHeroState::Reviving;
    };
    // Takes a copy of GetMazeState as it is now, so the assignment above has to come first.
    // Replacing GetMazeState later would not change these texts.
    callbacks->GetMazeText = [this, state = callbacks->GetMazeState](auto& id) {
        switch (state(id)) {
            case MazeHeroState::Dead: return Localized("herolayout.dead");
            case MazeHeroState::Reviving: return Localized("herolayout.reviving");
            case MazeHeroState::Revived: return Localized("herolayout.revived");
            default: return std::string();
        }
    };
    callbacks->OnClick = [this](auto& id, auto&) { HandleHeroClick(AsHero(id), false); };
    callbacks->OnMazeClick = [this](auto& id, auto&) { HandleMazeHeroClick(AsHero(id)); };
    callbacks->ShowOverLimit = [this](auto&) { return !meta.PartyEditor->EditingParty(); };
    callbacks->Recommended = [this](auto& id) {
        return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), meta.Reinforcements->NextDungeon());
    };
    return callbacks;
}

Ref<Object> HeroCollection::InstantiateCollectionHero(const HeroId& hero) {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    // The hero is captured and the callback's argument ignored, as this card stands alone. It is
    // built without OwnCards, so it gets the sale mark but not the marker count set there.
    callbacks->GetElementState = [this, hero](auto&) { return IsChosenForSale(hero) ? ElementStates::Selected : ElementStates::Normal; };
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    card->ResetHeroLayoutSmall(hero, metagame.HeroEngine->GetHero(hero).HeroDataId, true, std::move(callbacks));
    return &card->Owner();
}

bool HeroCollection::IsInUse(const HeroId& id) const {
    // In a sale the answer rests on the fusion rules and on the sacrifices now chosen in the
    // fusion client; the party under edit does not matter.
    if (selling) return !metagame.FusionEngine->CanSellHero(id) || meta.FusionClient->IsFusionSacrifice(id);
    if (!meta.PartyEditor->EditingParty()) return false;
    auto& party = *metagame.PartyEngine;
    auto type = meta.PartyEditor->Type();
    // For the maze, membership in any of its parties is enough. For other types it must be the
    // current party, a locked one, or the hero must be dead.
    return party.IsCurrentPartyMember(type, id) || party.IsInLockedParty(id, type) || party.IsDead(id, type) ||
           (type == PartyType::Maze && party.IsPartyMember(type, id));
}

std::string HeroCollection::PartyText(const HeroId& id) const {
    // Expects a member of some party, since whoever is in neither the normal party nor the fort is
    // reported as in the maze. A hero in both the normal party and the fort reads as in the party.
    if (metagame.PartyEngine->IsPartyMember(PartyType::Normal, id)) return Localized("herolayout.party");
    return Localized(metagame.PvPEngine->IsPvPPartyMember(id) ? "herolayout.fort" : "herolayout.maze");
}

// Gives a localization key and not the finished text, unlike PartyText; Callbacks translates it.
std::string HeroCollection::InUseText(const HeroId& id) const {             // the first that is true
    auto& party = *metagame.PartyEngine;
    auto type = meta.PartyEditor->Type();
    // The order decides what a hero with several reasons shows: a favorite who is also in the maze
    // party reads as in the maze.
    if (selling) {
        if (metagame.GuildFuseEngine->GuildFuseRequestHeroId() == id) return "herolayout.request";
        if (party.IsPartyMember(PartyType::Normal, id)) return "herolayout.party";
        if (metagame.PvPEngine->IsPvPPartyMember(id)) return "herolayout.fort";
        if (party.IsPartyMember(PartyType::Maze, id)) return "herolayout.maze";
        if (party.IsInLockedParty(id)) return "herolayout.locked";
        if (party.IsReviving(id)) return "herolayout.reviving";
        if (meta.FusionClient->IsFusionSacrifice(id)) return "herolayout.fuse";
        if (metagame.HeroEngine->GetHero(id).IsFavorite) return "herolayout.favorite";
    } else if (meta.PartyEditor->EditingParty()) {
        if (party.IsCurrentPartyMember(type, id)) return "herolayout.party";
        if (party.IsInLockedParty(id, type)) return "herolayout.locked";
        if (party.IsDead(id, type)) return "herolayout.dead";
    }
    // Reached when a hero is barred for a reason not listed above, and also when neither selling
    // nor editing is going on.
    return "herolayout.inuse";
}

// --- touches ---

void HeroCollection::HandleHeroClick(const HeroId& id, bool isPartyClick) {
    // The modes are asked in a fixed order: an edit of the party takes the tap first, then one of
    // the fort, and only then does it open the hero's info or count for the sale.
    if (meta.PartyEditor->EditingParty()) return meta.PartyEditor->Touch(id, isPartyClick);
    if (meta.Fort->EditingPvPParty()) return meta.Fort->Touch(id, isPartyClick);
    if (!selling) {
        meta.TutorialClient->NextSlideOnAction("");
        return meta.HeroInfo->OpenHeroInfo(id, {.ShowAdvancedTabs = true, .ShowAvailability = true});
    }
    if (!sale.CanSell(id)) ClientLog.Debug("Hero is in use, can't sell!");
    sale.Touch(id);
    // More than the cards depends on the choice: count, gold and the confirm button change too.
    // RefreshSale updates these and redraws the cards at its end.
    RefreshSale();
}

// A hero who fell in the maze: the guild can heal him.
void HeroCollection::HandleMazeHeroClick(const HeroId& id) {
    if (!meta.PartyEditor->EditingParty()) return;
    auto refresh = [this] {
        RefreshHeroCollection();
        meta.FriendsClient->RefreshLists();
        hub.MarkerManager->RefreshAllMarkers("Feed");
    };
    // The first tap asks for a revival and refreshes from the callback. Once the hero is reviving,
    // a tap claims it instead, and the refresh follows directly.
    if (!metagame.PartyEngine->IsReviving(id)) {
        metagame.MazeEngine->TryRequestHeroRevive(id, refresh);
        return;
    }
    metagame.MazeEngine->TryClaimHeroRevive();
    refresh();
    hub.RefreshPlayerStats();
}

// Rounds up to whole steps. With a step of 5, a limit of 100 and 112 heroes, over is 12 and (12 +
// 4) / 5 gives 3 purchases, so 15 places at three times the price. At 99 heroes the division gives
// 0, and the outer max still sells one step. The step is at least 1, so the division cannot be by
// zero. If the shop has no such item, each purchase is priced at 50.
HeroCollection::MoreRoom HeroCollection::RoomToBuy() const {
    auto& own = player.HeroCollection();
    int32_t step = std::max(own.GetCollectionLimitIncrease(), 1), over = own.CollectedHeroCount() - own.CollectionLimit();
    int32_t purchases = std::max(1, (over + step - 1) / step);
    auto* item = conf.shop.Find(ShopDataId("IncreaseHeroLimit"));
    return {purchases, purchases * (item ? item->GemCost : 50), purchases * step};
}

void HeroCollection::AskForMoreRoom() {
    if (selling) return;
    auto room = RoomToBuy();
    // The room is captured by value, so the number bought is the one the question was priced for,
    // even if heroes come or go while it is open.
    auto buy = [this, room] { GameExts::ShopBuyIncreaseHeroLimit(game, room.Purchases, {}); };
    hub.NotificationHandler->Send(NotificationDataId("IncreaseHeroLimit"), {.Variables = {room.Gems, room.Places}, .Calls = {buy}});
}

// --- selling ---

void HeroCollection::EnableHeroSell() {
    selling = true;
    RefreshSale();
}
void HeroCollection::DisableHeroSell() {
    // Clearing the choice and redrawing are left out when no sale was on, which matters because
    // LeavePage and the screen's closing both come here.
    if (!std::exchange(selling, false)) return;
    sale.Clear();
    RefreshSale();
}
void HeroCollection::EnableHeroSellButton() {
    isSaleSent = false;
    RefreshSale();
}

void HeroCollection::AskToSell() {
    auto inParties = std::ranges::count_if(sale.Heroes(), [this](auto& id) {
        return metagame.PartyEngine->IsPartyMember(id) && metagame.PvPEngine->IsPvPPartyMember(id);
    });
    if (inParties == 0) return meta.Dialogs->AskToGiveAway(sale.Heroes(), [this] { Sell(); });
    hub.NotificationHandler->Send(NotificationDataId("SellHeroes.ContainsPartyHeroes"), {.Variables = {int32_t(inParties)}, .Calls = {[this] { Sell(); }}});
}

void HeroCollection::Sell() {
    // On a refusal nothing changes: the choice stands and can be confirmed again.
    if (!metagame.FusionEngine->TrySellHeroes(sale.Heroes())) return;
    world.The<Audio>().Play("UIReward", {.Variation = "Small"});
    // Keeps the confirm button off until EnableHeroSellButton resets it, so the same heroes cannot
    // be sent twice from here.
    isSaleSent = true;
    RefreshSale();
}

void HeroCollection::RefreshSale() {
    auto count = int32_t(sale.Count());
    // Once a sale is sent the warning is held back, and isSaleSent alone keeps the confirm button
    // off.
    bool isTooMany = !isSaleSent && sale.LeavesTooFew();
    // With nobody chosen, the hint shows and the button is off. With three chosen and enough
    // heroes left, count and gain show and the button is on. If too few would be left, the warning
    // replaces the count, the gain stays and the button is off.
    parts->ConfirmSellButton->Interactable = count > 0 && !isTooMany && !isSaleSent;
    parts->SellHint->SetActive(count == 0);
    parts->SellTooMany->SetActive(isTooMany);
    parts->SellHeroCount->Owner().SetActive(count > 0 && !isTooMany);
    parts->SellHeroCount->SetText(Format(Localized("herocollection.sellcount"), count));
    parts->Gain->SetActive(count > 0);
    parts->SellGain->SetText(sale.Gold());
    parts->SellText->SetText(sale.Action());
    ShowTools();
}

void HeroCollection::ShowTools() {
    // The constructor already comes here through RefreshSale; a missing PartyEditor counts as not
    // editing.
    bool isEditing = meta.PartyEditor && meta.PartyEditor->EditingParty(), leadsToBattle = LeadsToBattle();
    parts->SellButton->Owner().SetActive(!isEditing && !selling && !leadsToBattle);
    for (auto* part : {&*parts->SellInfo, &parts->CancelSellButton->Owner(), &parts->ConfirmSellButton->Owner()}) part->SetActive(selling);
    parts->PartyEditButton->Owner().SetActive(!isEditing && !selling);
    parts->PartyPanel->SetActive(!selling);                                 // nobody in it can be sold: more room for the others
    parts->ReadyBar->SetActive(isEditing);
    // The way to the quest appears just in the first dungeon stage, and gives way to the ready bar
    // while the party is edited.
    parts->Navigation->SetActive(leadsToBattle && !isEditing);
    parts->Clips->SetBool("BeforeBattle", leadsToBattle);
    if (isShown) meta.Navigation->ShowNavigation(!leadsToBattle && !isEditing);        // another page may have hidden it
    // The cards' callbacks depend on the modes shown here, so they are asked again after each
    // change.
    RefreshCards();
}

}
