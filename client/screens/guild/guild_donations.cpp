/*
 * Lets the player ask the guild for help with a hero, give heroes to another member's request, or
 * give an item to a revive request. Two panels share one page hold and one requester. On the hero
 * panel the requester also sets the mode: the player's own id means choosing target, any other id
 * means choosing donations. Each opening sets the requester before it fills the list, since the
 * callbacks read it whenever the list refreshes. A tap goes through Pick, which changes the choice
 * and refreshes the panel, and the ready button hands the choice to the rules.
 */
#include "client/screens/guild/guild_donations.h"

#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_feed_list.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/sacrifice_panel.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/inventory_list.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct GuildDonations::HeroParts : ViewOf<GuildDonations::HeroParts> {
    static inline const Strings Of{"Guild/HeroSelection"};
    Link<Panel> Root{*this, ""};
    Link<Button> Background{*this, "HeroSelectionBG"}, CloseButton{*this, "CloseButton"}, Ready{*this, "SelectionReadyButton"};
    Link<HeroCollectionList> List{*this, "SelectionHeroes"};
    Link<Dropdown> Sorting{*this, "SortingDropdown"};
    Link<Object> Wish{*this, "Wish"}, HeroCard{*this, "HeroCard"}, ReadyText{*this, "SelectionReadyButton/Text"};
    Link<Text> Title{*this, "Title"}, HeroName{*this, "HeroName"}, Gain{*this, "ExperienceGain"}, GuildPoints{*this, "DonationGuildPoints"},
        Gold{*this, "DonationGoldAmount"};
    Link<ProgressBar> Total{*this, "TotalExperienceMeter"}, Donated{*this, "DonatedExperienceMeter"};
};

struct GuildDonations::ItemParts : ViewOf<GuildDonations::ItemParts> {
    static inline const Strings Of{"Guild/ItemSelection"};
    Link<Panel> Root{*this, ""};
    Link<Button> Background{*this, "BG"}, CloseButton{*this, "CloseButton"}, Ready{*this, "SelectionReadyButton"};
    Link<InventoryList> List{*this, "Items"};
    Link<Object> HeroCard{*this, "HeroCard"};
    Link<Text> Title{*this, "Title"}, HeroName{*this, "HeroName"}, Gain{*this, "DonationGain"}, GuildPoints{*this, "DonationGuildPoints"};
    Link<ProgressBar> Total{*this, "TotalDonationMeter"}, Donated{*this, "DonatedMeter"};
};

GuildDonations::GuildDonations(MetaClient& client)
    : ClientBase(client, ScreenType::Friends), heroes(std::make_unique<HeroParts>()), items(std::make_unique<ItemParts>()) {
    heroes->Bind(*screen->Owner().Search("HeroSelection"));
    items->Bind(*screen->Owner().Search("ItemSelection"));
    // Cancelling is what drops target. Close alone keeps it, because Request closes the panel
    // first and posts target afterwards.
    auto cancel = [this] {
        target = {};
        Close();
    };
    for (auto* button : {&*heroes->CloseButton, &*items->CloseButton}) OnBack(*button, 150, cancel);
    for (auto* ground : {&*heroes->Background, &*items->Background}) OnTap(*ground, cancel);
    heroes->Sorting->OnChange.Add(*this, [this](int32_t) { world.The<Audio>().Play("UITap"); });
    screen->Disabled.Add(*this, [this] { Close(); });
    // Heroes can change while the panel is open; a hidden list is filled anew at its next opening
    // anyway.
    meta.HeroesChanged.Add(*this, [this] {
        if (heroes->Root->IsShown()) heroes->List->Refresh();
    });
}
GuildDonations::~GuildDonations() = default;

// Does nothing if the state is already as wanted, so Close can be called repeatedly without
// showing a navigation that another page may have hidden. Assigning an empty Hold lets the page
// go.
void GuildDonations::HoldPage(bool value) {
    if (bool(page) == value) return;
    page = value ? meta.Navigation->KeepPage() : Hold();
    meta.Navigation->ShowNavigation(!value);
}

// Serves both panels, whichever is open. It clears what was to be given, but leaves requester and
// target for the code that runs after it.
void GuildDonations::Close() {
    heroes->Root->Hide();
    items->Root->Hide();
    donations.clear();
    item = {};
    HoldPage(false);
}

void GuildDonations::CloseFor(const PlayerId& helped) {
    if (requester == helped) Close();
}

// --- heroes -----------------------------------------------------------------------------------------------------------------

void GuildDonations::OpenFuseRequestSelection() {
    // Comes before the list is filled, or a hero that can no longer be asked for would be shown as
    // selected and make the ready button active.
    ForgetTarget();
    OpenHeroes(player.Id());
    heroes->Title->SetText(Localized("donation.ask"));
    OnTap(*heroes->Ready, [this] { Request(); });
    heroes->ReadyText->GetOrAdd<Text>().SetText(Localized("fuserequest.request"));
}

// The request is looked up before anything opens, so a vanished one leaves the page untouched.
void GuildDonations::OpenHeroDonateSelection(const PlayerId& newRequester) {
    auto request = metagame.GuildFuseEngine->FindFuseRequest(newRequester);
    if (!request) return;                                                   // fulfilled a moment ago
    auto* data = conf.heroes.Find(request->HeroDataId);
    OpenHeroes(newRequester);
    auto info = metagame.FriendEngine->TryGetPlayerInfo(newRequester.StringValue());
    heroes->Title->SetText(Format(Localized("donation.help"), info ? AsPlainText(info->Name.Get()) : Localized("word.unknown")));
    heroes->HeroName->SetText(data ? data->Name() : "");
    hub.HeroHandler->ShowFace(*heroes->HeroCard, request->HeroDataId);
    OnTap(*heroes->Ready, [this] {
        if (metagame.GuildFuseEngine->IsLargeDonation(requester, donations)) return DonateHeroes();     // the rules ask
        meta.Dialogs->AskToGiveAway(donations, [this] { DonateHeroes(); });
    });
    heroes->ReadyText->GetOrAdd<Text>().SetText(Localized("fuserequest.donate"));
}

// The order matters: FillHeroes installs callbacks that read requester, and RefreshHeroes uses it
// to choose between the two modes.
void GuildDonations::OpenHeroes(const PlayerId& newRequester) {
    requester = newRequester;
    HoldPage(true);
    heroes->Root->Show();
    FillHeroes();
    RefreshHeroes();
}

// The hero may have left or grown up since it was picked.
void GuildDonations::ForgetTarget() {
    // An empty id skips the lookup. A hero at its maximum level is dropped as well, matching
    // InUse, which locks such heroes in the player's own request.
    auto* hero = target.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(target);
    if (!hero || !player.HeroCollection().HasHero(target) || hero->IsMaxLevel()) target = {};
}

// The callbacks look at the current choice each time they are asked, so after a tap a refresh is
// enough and the list needs no new Init. The word from InUse serves twice: any word locks the
// hero, and the same word completes the text key, as in "herolayout.maxlvl".
void GuildDonations::FillHeroes() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->IsInUse = [this](auto& id) { return !InUse(AsHero(id)).empty(); };
    callbacks->GetInUseText = [this](auto& id) { return Localized("herolayout." + InUse(AsHero(id))); };
    callbacks->GetPartyText = [this](auto& id) { return meta.HeroCollection->PartyText(AsHero(id)); };
    callbacks->GetElementState = [this](auto& id) {
        bool isPicked = requester == player.Id() ? target == AsHero(id) : std::ranges::count(donations, AsHero(id)) > 0;
        return isPicked ? ElementStates::Selected : ElementStates::Normal;
    };
    callbacks->OnClick = [this](auto& id, auto&) { Pick(AsHero(id)); };
    heroes->List->Init(
        {.GetHeroes = [this] { return player.HeroCollection().CollectedHeroes(); }, .Callbacks = callbacks, .AddEmpties = true});
}

// Returns why a hero can't be picked, or an empty string if it can. For the player's own request
// only the maximum level counts. For a gift, the four strongest reasons win over the stars, and
// the stars win over any other reason: a five-star hero in a party gives "party", the same hero
// held by nothing gives "5star", and a free three-star hero gives "".
std::string GuildDonations::InUse(const HeroId& id) const {
    auto& hero = metagame.HeroEngine->GetHero(id);
    if (requester == player.Id()) return hero.IsMaxLevel() ? "maxlvl" : "";
    auto held = WhatHolds(meta, id, false);
    constexpr std::string_view strongest[] = {"request", "party", "fort", "maze"};
    int32_t stars = hero.HeroData().Stars;
    bool isDear = stars >= 5 && std::ranges::count(strongest, held) == 0;   // nobody gives these away
    return isDear ? Format("{0}star", stars) : std::string(held);
}

// A tap on the chosen hero takes the choice back, and a tap on another replaces it. With donations
// {A}, tapping B gives {B}, and tapping B again gives {}. So at most one hero is given at a time,
// although the rules take a list.
void GuildDonations::Pick(const HeroId& hero) {
    if (!InUse(hero).empty()) return;
    if (requester == player.Id()) target = target == hero ? HeroId() : hero;
    else if (std::erase(donations, hero) == 0) donations = {hero};
    RefreshHeroes();
}

void GuildDonations::RefreshHeroes() {
    heroes->List->Refresh();
    bool isOwn = requester == player.Id();
    heroes->Wish->SetActive(!isOwn);
    // Set before the early return, because the player's own request needs the button too, but none
    // of the figures below.
    heroes->Ready->Interactable = isOwn ? !target.IsEmpty() : !donations.empty();
    auto& rules = *metagame.GuildFuseEngine;
    auto request = rules.FindFuseRequest(requester);
    if (isOwn || !request) return;
    // Donated includes what was given earlier, so that it reaches beyond Total by the new gift.
    // With 300 of 1000 received and a hero worth 200, Total is set to 300 and Donated to 500.
    int32_t given = rules.GuildFuseRequestDonatedExp(requester, donations), total = request->DonatedExperience,
            required = request->RequiredExperience;
    auto gain = Format("+{0}", given);
    heroes->Gain->SetText(rules.IsLargeDonation(requester, donations) ? InAmountColor(false, gain) : gain);
    heroes->Total->SetInstant(float(total), float(required), 0);
    heroes->Donated->SetInstant(float(given + total), float(required), 0);
    heroes->Gold->SetText(rules.GuildFuseRequestDonationSellPrice(donations));
    heroes->GuildPoints->SetText(rules.GuildFuseRequestDonationGuildPoints(requester, donations));
}

// The target is checked again because the hero may have changed while the panel was open. Close
// leaves target alone, so it can still be posted afterwards.
void GuildDonations::Request() {
    ForgetTarget();
    Close();
    metagame.GuildFuseEngine->GuildFuseRequestPost(target);
}

// Posts the target that an earlier choice has left behind, which works because closing the panel
// doesn't clear it. Nothing happens if the rules name no hero for the request.
void GuildDonations::PostGuildFuseRequest() {
    if (metagame.GuildFuseEngine->GuildFuseRequestHeroId().IsEmpty()) return;
    meta.FriendsClient->Feed().ResetPosition();
    metagame.GuildFuseEngine->GuildFuseRequestPost(target);
    meta.FriendsClient->RefreshLists();
}

void GuildDonations::DonateHeroes() {
    bool isOver = metagame.GuildFuseEngine->GuildFuseRequestDonate(requester, donations);
    // Cleared after the rules have read it and before the refresh, or the hero just given would be
    // counted once more in the preview.
    donations.clear();
    if (isOver || !metagame.GuildFuseEngine->FindFuseRequest(requester)) Close();         // it may be gone meanwhile
    else RefreshHeroes();
}

// --- items ------------------------------------------------------------------------------------------------------------------

std::shared_ptr<Pb::Game::MazeReviveRequest> GuildDonations::FindReviveRequest() const {
    for (auto& request : metagame.MazeEngine->GetReviveRequests())
        if (request->RequesterId == requester.StringValue()) return request;
    return nullptr;
}

void GuildDonations::OpenReviveDonateSelection(const PlayerId& newRequester) {
    // Has to be set before the search, which compares against it.
    requester = newRequester;
    auto request = FindReviveRequest();
    if (!request) return meta.FriendsClient->RefreshLists();                // its maze has ended: the row goes, too
    // An earlier choice must be gone before the list asks its second callback which item is
    // selected.
    item = {};
    HoldPage(true);
    items->Root->Show();
    HeroDataId hero(request->HeroDataId.Get());
    auto* data = conf.heroes.Find(hero);
    auto info = metagame.FriendEngine->TryGetPlayerInfo(requester.StringValue());
    items->Title->SetText(Format(Localized("donation.help"), info ? AsPlainText(info->Name.Get()) : Localized("word.unknown")));
    items->HeroName->SetText(data ? data->Name() : "");
    hub.HeroHandler->ShowFace(*items->HeroCard, hero);
    items->List->Init([this](auto& id) { Pick(id); }, [this](auto& id) { return id == item; });
    OnTap(*items->Ready, [this] { DonateItem(); });
    RefreshItems();
}

// Equipped copies can't be given: with three owned and three equipped, none is free and the choice
// becomes empty. Tapping the chosen item also clears it.
void GuildDonations::Pick(const ItemDataId& id) {
    int32_t free = player.GetItemCount(id) - player.GetEquippedItemCount(id);
    item = free < 1 || id == item ? ItemDataId() : id;
    RefreshItems();
}

void GuildDonations::RefreshItems() {
    items->List->Refresh();
    auto request = FindReviveRequest();
    if (!request) return;
    auto* data = item.IsEmpty() ? nullptr : conf.items.Find(item);
    // With no item chosen, or one without data, heal is 0; the bars then show just what has been
    // received, and the button is off.
    int32_t heal = data ? data->MazeReviveHeal : 0, received = request->ReceivedHeal, required = request->RequiredHeal;
    items->Ready->Interactable = heal > 0;                                  // what doesn't heal would be given for nothing
    // Widened to 64 bits before the multiplication, which could overflow 32 bits. The division
    // drops the fraction, so 50 of 300 shows +16%, and a requirement of 0 shows +0% instead of
    // dividing by zero.
    items->Gain->SetText(Format("+{0}%", required > 0 ? int64_t(heal) * 100 / required : 0));
    items->Total->SetInstant(float(received), float(required), 0);
    items->Donated->SetInstant(float(heal + received), float(required), 0);
    items->GuildPoints->SetText(data ? data->MazeReviveGuildPoints : 0);
}

// Unlike the hero panel, this one closes after every successful gift, even if the request needs
// more. After a refusal it stays open for another choice as long as the request exists; if that is
// gone, it closes.
void GuildDonations::DonateItem() {
    bool isGiven = metagame.MazeEngine->TryDonateToReviveRequest(requester, item);
    item = {};
    meta.FriendsClient->RefreshLists();
    if (!isGiven && FindReviveRequest()) return RefreshItems();
    Close();
    hub.RefreshPlayerStats();
}

}
