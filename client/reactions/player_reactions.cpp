/*
 * Carries changes of the player's own state, heroes, party and friends to the screens that show
 * them. Most handlers finish within the call and only refresh; the choice of the first hero starts
 * a routine, because it has to wait for an animation, a screen and the party. Answers to the
 * player's own requests carry a success flag, and a refusal mostly leaves the screens as they are.
 * RefreshInbox, RefreshParty and RefreshFriends hold what several handlers have in common.
 */
#include "client/reactions/player_reactions.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/inbox.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/intro.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/local_notifications.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "client/shell/social_wrapper.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

// --- the player -----------------------------------------------------------------------------------------------------------

void PlayerReactions::HandleEvent(const PlayerEnergyChangedEvent&) {
    hub.RefreshPlayerStats();
    hub.LocalNotifications->UpdateAll();
}
void PlayerReactions::HandleEvent(const CheckPlayerNameEvent& event) {
    hub.MetaClient->Intro->HandleCheckPlayerName(event.Name, event.IsValid, event.IsEmpty, event.Reason);
}
void PlayerReactions::HandleEvent(const ExternalAuthenticationConfirmedEvent& event) { hub.MetaClient->Intro->HandleChangeDefaultName(event.ExternalName); }

void PlayerReactions::HandleEvent(const ChangeNameEvent& event) {
    auto& meta = *hub.MetaClient;
    // A refused name leaves the window open and lets the player enter another.
    if (!event.Success) return meta.Intro->AllowPlayerName();
    hub.RefreshPlayerStats();
    // The slide is opened only if the tutorial has the map next; the window closes in either case.
    if (meta.TutorialClient->IsMapNext()) meta.TutorialClient->OpenSlide(TutorialSlideDataId("Map1"));
    hub.ScreenHandler->DisableWindow();
}

void PlayerReactions::HandleEvent(const SelectInitialHeroEvent& event) {
    // Only the id goes into the routine, by value, so nothing in it depends on the event after
    // this call.
    if (event.Success) hub.EventPump->RunAfter("SelectInitialHero", GoOnWithFirstHero(event.HeroId));
}
Routine PlayerReactions::GoOnWithFirstHero(HeroId hero) {
    auto& meta = *hub.MetaClient;
    // Each Wait holds the routine until that step is over: first the selection plays to its end,
    // then the loading screen is reached, and only behind it are the stats and the collection set
    // up.
    co_yield meta.Intro->PlayInitialHeroSelection().Wait();
    co_yield hub.ScreenHandler->GoToScreen(ScreenType::Loading).Wait();
    hub.LoadingBar->Message("Refresh...");
    hub.RefreshPlayerStats();
    meta.HeroInfo->SetCurrentHeroId(hero);
    meta.HeroCollection->InitHeroCollection();
    // The party must be loaded before the collection is shown, so this is waited for too.
    co_yield meta.PartyEditor->LoadParty().Wait();
    meta.HeroCollection->GoToHeroCollection();
}

void PlayerReactions::HandleEvent(const ExternalContinueExistingGameDismissedEvent&) {
    hub.World.The<SocialWrapper>().SignOut(false);
    hub.NotificationHandler->Send(NotificationDataId("SocialSignedOut"), {.Variables = {"n/a"}});
}

void PlayerReactions::HandleEvent(const VouchersUpdatedEvent&) { RefreshInbox(); }
void PlayerReactions::HandleEvent(const GlobalInboxUpdatedEvent&) { RefreshInbox(); }
// Shared by vouchers and the global inbox: the list is refreshed first, then the badges that point
// to it.
void PlayerReactions::RefreshInbox() {
    hub.MetaClient->Inbox->RefreshInbox();
    hub.MarkerManager->RefreshAllMarkers("Inbox");
}

// --- heroes and parties -----------------------------------------------------------------------------------------------------

void PlayerReactions::HandleEvent(const HeroCollectionUpdatedEvent&) {
    hub.MetaClient->HeroCollection->RefreshHeroCollection();
    hub.MetaClient->HeroesChanged();
}
void PlayerReactions::HandleEvent(const SellHeroesEvent& event) {
    auto& collection = *hub.MetaClient->HeroCollection;
    // Done before the check, so that the button works again after a refused sale as well. Selling
    // itself is switched off only after a success.
    collection.EnableHeroSellButton();
    if (!event.Success) return;
    collection.DisableHeroSell();
    collection.RefreshHeroCollection();
    hub.MetaClient->HeroesChanged();
    hub.RefreshPlayerStats();
    hub.MetaClient->ChestOpening->DisableChestSummarySell();
}

void PlayerReactions::HandleEvent(const AddToPartyEvent& event) {
    if (!event.Success) {
        // Only a party that costs too much is explained to the player, by the cost display and a
        // dialog. Any other refusal passes silently.
        if (event.ReasonId != "ExceedPartyCost") return;
        hub.MetaClient->PartyEditor->ShowPartyCost(true);
        return hub.MetaClient->Dialogs->TellPartyCost(event.HeroId);
    }
    // RefreshParty runs in every case; the count is made only if the slot was not the borrowed
    // one. The tutorial moves on when exactly one place still holds a default HeroId: with two
    // such places left it waits, with one it advances, with none it does not.
    if (RefreshParty(event.Index) && std::ranges::count(PartyOf(event.PartyType), HeroId()) == 1) hub.MetaClient->TutorialClient->NextSlideOnAction("");
}
void PlayerReactions::HandleEvent(const RemoveFromPartyEvent& event) {
    if (event.Success) RefreshParty(event.Index);
}
// Returns a list of its own, so the caller may use it without regard to later changes of the
// party.
std::vector<HeroId> PlayerReactions::PartyOf(PartyType type) const { return hub.Game.Metagame().PartyEngine->GetCurrentParty(type).Heroes(); }

bool PlayerReactions::RefreshParty(int32_t slot) {                          // false: the slot of a borrowed hero
    auto& meta = *hub.MetaClient;
    // The slot whose index equals the maximum is the borrowed hero's. With a maximum of 4, slot 4
    // is borrowed and slot 3 is the player's own.
    bool isBorrowed = slot == hub.Game.Metagame().PartyEngine->MaxPartyHeroCount();
    // Not waited for here, unlike in GoOnWithFirstHero: the lines below do not depend on the load
    // being over.
    meta.PartyEditor->LoadParty();                                          // a borrowed hero can make the others stronger
    if (isBorrowed) meta.Reinforcements->RefreshReinforcements();
    else meta.PartyEditor->ShowPartyCost(false);
    // Needed for both kinds of slot, so it stands outside the choice above.
    meta.Reinforcements->RefreshEnergyCost();
    return !isBorrowed;
}

void PlayerReactions::HandleEvent(const CreateNewPartyEvent& event) {
    if (!event.Success) return;
    auto& editor = *hub.MetaClient->PartyEditor;
    // The tab of the new party is chosen first, so that the editor opens on it.
    editor.ChangePartyTab(event.Index, false);
    editor.OpenPartyEdit();
}

// --- friends ----------------------------------------------------------------------------------------------------------------

void PlayerReactions::RefreshFriends(bool feed, std::initializer_list<const char*> badges) {
    hub.MetaClient->FriendsClient->RefreshFriendsMenu(feed);
    // Only the named badges are refreshed; an empty list, the default, refreshes none.
    for (auto* badge : badges) hub.MarkerManager->RefreshAllMarkers(badge);
}
void PlayerReactions::HandleEvent(const FriendListUpdatedEvent&) {
    hub.MetaClient->Reinforcements->RefreshReinforcements();
    hub.MetaClient->FriendsClient->RefreshLists();
    // No badges are named, because the call below refreshes all markers anyway.
    RefreshFriends(true);
    hub.MarkerManager->RefreshAllMarkers();
}
void PlayerReactions::HandleEvent(const FriendInviteSentEvent&) {
    hub.MarkerManager->RefreshAllMarkers("Feed");
    // Clears the flag on the reward screen, which would otherwise go on counting the invitation as
    // outstanding.
    hub.MetaClient->DungeonReward->WaitingForFriendInvite = false;
}
void PlayerReactions::HandleEvent(const AcceptFriendEvent&) {
    RefreshFriends(true, {"Feed", "Friends"});
    // Of the friend events here, only an accepted friend also refreshes the player's stats.
    hub.RefreshPlayerStats();
}
void PlayerReactions::HandleEvent(const FriendRemovedEvent&) {
    RefreshFriends(false, {"Feed"});
    hub.MetaClient->FriendsClient->RefreshLists();
    hub.World.The<Platform::Audio>().Play("UINotify", {.Pitch = 2.0f});
}
void PlayerReactions::HandleEvent(const FriendInviteDeniedEvent&) {
    hub.MetaClient->FriendsClient->RefreshLists();
    RefreshFriends(false, {"Feed", "Friends"});
}
void PlayerReactions::HandleEvent(const FriendInviteDeclineCanceledEvent&) { RefreshFriends(true); }
void PlayerReactions::HandleEvent(const FollowPlayerEvent& event) {
    RefreshFriends(true);
    // The reason serves directly as the id of the notification, so each reason the rules can give
    // needs a notification of that name. There is no check for success: the player is told either
    // way.
    hub.NotificationHandler->Send(NotificationDataId(event.ReasonId));
}
void PlayerReactions::HandleEvent(const UnfollowPlayerEvent&) { RefreshFriends(true); }
void PlayerReactions::HandleEvent(const PlayerInfoReceivedEvent&) {
    hub.MetaClient->FriendsClient->RefreshLists();
    // The lists are refreshed as well as the open request, since the news may concern a player
    // shown in either.
    hub.MetaClient->PlayerInfo->RefreshPendingPlayerInfo();
}

}
