/*
 * Carries guild events from the rules to the views that show them. Feed news goes to the battle's
 * chat during a battle and to the guild page otherwise, while rankings and requests for help
 * refresh the menu directly. Thanks for a donation run as a routine of the event pump, and the
 * boss's prizes join the menu queue until the main page can show them. The handlers hold no state
 * but the hub, and those that touch the menu need hub.MetaClient to be set.
 */
#include "client/reactions/guild_reactions.h"

#include "client/battle/battle_chat.h"
#include "client/battle/battle_client.h"
#include "client/screens/arena/pvp_menu.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/guild/guild_donations.h"
#include "client/screens/guild/guild_feed_list.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/guild/leaderboard_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/local_notifications.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/monster_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Engine;
using Pb::Game::GuildBossEventProgress;

static FriendsClient& Page(ClientHandler& hub) { return *hub.MetaClient->FriendsClient; }

// --- the feed ---------------------------------------------------------------------------------------------------------------

// The battle has a feed of its own. False during a battle, when nothing else has to follow.
bool GuildReactions::RefreshFeed() {
    // Asked once and kept, so the feed that is refreshed and the answer to the caller belong to
    // the same state.
    bool isInBattle = hub.IsInBattle();
    if (isInBattle) hub.BattleClient->BattleChat->RefreshFeed();
    else Page(hub).RefreshLists();
    return !isInBattle;
}

void GuildReactions::HandleEvent(const SuggestGuildsEvent&) {
    Page(hub).RefreshFeedMenu(true);
    Page(hub).RefreshLists();
}
void GuildReactions::HandleEvent(const GuildFeedInitEvent&) { Page(hub).RefreshFeedMenu(true); }
void GuildReactions::HandleEvent(const GuildFeedUpdatedEvent& event) {
    // The feed counts as read only where the player can see it: with the chat open in a battle, or
    // with the guild page showing in the menu.
    bool isRead = hub.IsInBattle() ? hub.BattleClient->BattleChat->IsOpen() : hub.MetaClient->Navigation->Shows(MainMenuPage::Guild);
    if (isRead) hub.Game.Metagame().VoucherEngine->MarkFeedViewed();
    // During a battle this ends here: cards and scrolling belong to the menu.
    if (!RefreshFeed()) return;
    hub.MetaClient->HeroCollection->RefreshCards();                         // one who fell in the maze may be healed now
    for (auto& entry : event.NewEntries)                                    // what the player writes stands above what can be collected
        if (entry->PlayerId == hub.Game.Player().Id().StringValue()) Page(hub).Feed().ScrollToItem(entry, false);
}
void GuildReactions::HandleEvent(const GuildChatEvent&) { hub.MarkerManager->RefreshAllMarkers("Feed"); }
void GuildReactions::HandleEvent(const GuildPresenceEvent&) { Page(hub).RefreshFeedMenu(false); }

// --- the guild and its members ----------------------------------------------------------------------------------------------

void GuildReactions::HandleEvent(const GuildStateReceivedEvent&) {
    auto& game = hub.Game;
    hub.MetaClient->GuildInfo->RefreshCurrentGuildInfo();
    Page(hub).RefreshFeedMenu(false);
    hub.MetaClient->PvPMenu->RefreshMainMenuLeaderboards(false);
    // The id comes from the rules, which already hold the new state, since the event itself isn't
    // looked at.
    game.Callbacks.Metrics().SetPlayerGuildForTracking(game.Metagame().GuildEngine->GetGuildId());
}
void GuildReactions::HandleEvent(const GuildInfoReceivedEvent& event) {
    hub.MetaClient->GuildInfo->RefreshCurrentGuildInfo();
    hub.MetaClient->GuildInfo->RefreshGuildSendJoinRequestScreenIfOpen(event.GuildId);
}
void GuildReactions::HandleEvent(const GuildKickEvent&) {
    // The guild's info is a menu matter, so it is left alone when the feed went to the battle's
    // chat.
    if (RefreshFeed()) hub.MetaClient->GuildInfo->RefreshCurrentGuildInfo();
}
void GuildReactions::HandleEvent(const GuildJoinEvent&) {
    if (RefreshFeed()) hub.MetaClient->GuildInfo->RefreshCurrentGuildInfo();
}
// The answer of RefreshFeed is dropped on purpose: nothing beyond the feed is refreshed for this
// event.
void GuildReactions::HandleEvent(const GuildAnotherLeaveEvent&) { RefreshFeed(); }
void GuildReactions::HandleEvent(const GuildLeaveEvent&) {
    Page(hub).RefreshLists();
    Page(hub).RefreshFeedMenu(true);
    hub.MetaClient->PvPMenu->RefreshMainMenuLeaderboards(false);
    hub.MetaClient->LeaderboardClient->RefreshGuildLeaderboard(false);
}
void GuildReactions::HandleEvent(const GuildJoinResponseEvent& event) { hub.MetaClient->GuildInfo->HandleGuildJoinResponse(event.Result); }
void GuildReactions::HandleEvent(const GuildJoinRequestResponseEvent& event) {
    hub.MetaClient->GuildInfo->HandleGuildJoinRequestResponse(event.Result);
}
void GuildReactions::HandleEvent(const GuildJoinRequestApproveEvent&) { Page(hub).RefreshLists(); }
void GuildReactions::HandleEvent(const GuildJoinRequestDenyEvent&) { Page(hub).RefreshLists(); }

// Shared by the rankings of guilds and of guild PvP, so either update renews the menu's boards,
// the guild's info, its page and the leaderboard window.
void GuildReactions::RefreshRanking() {
    hub.MetaClient->PvPMenu->RefreshMainMenuLeaderboards(false);
    hub.MetaClient->GuildInfo->RefreshCurrentGuildInfo();
    Page(hub).RefreshGuildLeaderboard();
    hub.MetaClient->LeaderboardClient->RefreshGuildLeaderboard(true);       // its window may have waited for this
}
void GuildReactions::HandleEvent(const GuildLeaderboardUpdatedEvent&) { RefreshRanking(); }
void GuildReactions::HandleEvent(const GuildPvPLeaderboardUpdatedEvent&) { RefreshRanking(); }

// --- help for members -------------------------------------------------------------------------------------------------------

void GuildReactions::RefreshRequests() {
    // Lists and feed menu are refreshed together for the first load of requests, for a change and
    // for a new one.
    Page(hub).RefreshLists();
    Page(hub).RefreshFeedMenu(false);
}
void GuildReactions::HandleEvent(const GuildFuseRequestsInitializedEvent&) { RefreshRequests(); }
void GuildReactions::HandleEvent(const GuildFuseRequestUpdatedEvent&) { RefreshRequests(); }
void GuildReactions::HandleEvent(const GuildFuseRequestEvent&) { RefreshRequests(); }

void GuildReactions::HandleEvent(const GuildFuseDonateEvent& event) {
    // Requester and payment are read out of the event now, so the routine doesn't depend on how
    // long the event lives. Either reward is enough: 0 gold with 5 guild points counts as paid.
    hub.EventPump->RunAfter("GuildFuseDonateRoutine", ThankForHelp(event.RequesterId, event.Gold > 0 || event.GuildPoints > 0));
}

// Nothing else happens while he is thanked, unless he waits for the server or has touched something: without an answer he would do it
// twice. Not before his finger is up: the news that has waited moves what lies below it.
Routine GuildReactions::ThankForHelp(PlayerId requester, bool isPaid) {
    static constexpr float flight = 1.2f, thanks = 5;                       // seconds until the reward reaches its counter; in all
    auto& audio = hub.World.The<Platform::Audio>();
    auto& input = hub.World.The<Platform::Input>();
    hub.MetaClient->GuildDonations->CloseFor(requester);
    hub.MetaClient->HeroesChanged();
    // Looked up before the lists are refreshed below, while the request still has its row. A
    // request that isn't in the list simply gets no effect.
    auto row = Page(hub).Feed().FindFuseRequest(requester);
    if (row && isPaid)                                                      // the row itself is about to go
        hub.EffectHandler->InstantiateEffect(*row, Effect::Other, "GuildDonationReward", {.Parent = &hub.DialogCanvas});
    // The counter waits for the flight of the reward, while the lists and the first sound don't.
    hub.RefreshPlayerStats(flight);
    Page(hub).RefreshLists();
    audio.Play("UIReward", {.Variation = "Coins"});
    audio.Play("UIReward", {.Delay = 0.8f, .Variation = "ToInventory"});
    // Counts five seconds down by the length of each frame: at 0.02 seconds a frame that is about
    // 250 rounds. A blocker that is on already ends it before the first wait.
    for (float left = thanks; left > 0 && !hub.ActionBlocker->IsOn(); left -= hub.World.Time.Delta) {
        // Remembered before the frame and compared after it: touched before and untouched now
        // means that the finger has just been lifted. A finger that was down when the thanks began
        // counts too.
        bool wasTouched = input.IsTouched();
        co_yield Nothing;
        if (wasTouched && !input.IsTouched()) break;
    }
}

// --- the guild's boss -------------------------------------------------------------------------------------------------------

void GuildReactions::HandleEvent(const PlayerGuildBossEnergyChangedEvent& event) {
    hub.RefreshPlayerStats();
    // The boss menu has energy to show only while an event is active; the player's stats above are
    // refreshed in any case.
    if (!hub.Game.Metagame().GuildBossEngine->GetActiveGuildBossEvent().IsEmpty()) hub.MetaClient->GuildBossMenu->RefreshGuildBossEnergy();
    // A change that gave no energy leaves the reminders as they are.
    if (event.EnergyGiven != 0) hub.LocalNotifications->UpdateAll();
}
void GuildReactions::HandleEvent(const GuildBossInfoUpdatedEvent&) {
    hub.MetaClient->GuildBossMenu->RefreshCurrentGuildBossTab();
    hub.MetaClient->LeaderboardClient->RefreshGuildLeaderboard(false);
}

// Nobody has asked for these prizes: they are shown when the menu is free, whatever the player does until then.
void GuildReactions::OpenChestsLater(const SharedList<OpenRewardChestEvent>& chests) {
    // Each chest becomes an entry of its own in the queue, in the order of the list.
    for (auto& chest : chests) hub.MetaClient->MenuQueue->Add(MainMenuPage::Main, "The titan's chest", OpenChest(chest));
}
Routine GuildReactions::OpenChest(std::shared_ptr<OpenRewardChestEvent> chest) {
    // Set before the event is handled, so that closing the chest leads back to the main menu,
    // where the queue showed it.
    chest->BackScreen = ScreenType::MainMenuNavigation;
    // Sent through the hub like an event from the rules, so it reaches the usual handler for
    // reward chests.
    hub.Handle(*chest);
    // The co_return makes this a coroutine, as the queue takes a Routine; its parameter by value
    // keeps the chest alive until then.
    co_return;
}

// Adds up rewards of the same kind, sprite and hero, so the dialog shows one entry for them: 100
// and then 50 of the same become 150. The order of first appearance is kept.
static void AddTo(std::vector<RewardItem>& all, const std::vector<RewardItem>& more) {
    for (auto& item : more) {
        auto isSame = [&](auto& other) { return other.Kind == item.Kind && other.Sprite == item.Sprite && other.Hero == item.Hero; };
        // Pieces and runes are never merged, even when they look alike; for them the search is
        // skipped and the item is appended.
        auto known = item.Piece || item.Rune ? all.end() : std::ranges::find_if(all, isSame);
        if (known == all.end()) all.push_back(item);
        else known->Count += item.Count;
    }
}

// Gathers the prizes of several milestones into a single dialog. The list is taken by value
// because the routine waits in the menu queue after the event has been handled.
Routine GuildReactions::ShowMilestones(GuildBossEventDataId event, std::vector<int32_t> milestones) {
    auto& conf = hub.Game.Configs();
    auto& rules = *hub.Game.Metagame().GuildBossEngine;
    auto& elements = conf.monsters.At(rules.GetCurrentGuildBossDataId(event))->Elements;
    std::vector<RewardItem> items;
    for (int32_t tier : milestones) {
        // The milestone is an index into the event's personal tiers, whose entry in turn names the
        // reward; at() throws if the index is out of range.
        auto& reward = conf.guildBossRewards.At(conf.guildBossEvents.At(event).PersonalRewardTiers.at(size_t(tier)));
        // A tier without a hero gets an empty id, which is passed on as it is.
        auto hero = rules.TryGetGuildBossRewardHeroId(event, tier).value_or(HeroDataId());
        AddTo(items, hub.MetaClient->Rewards->ItemsOf(reward, {.Elements = elements, .RewardHero = hero}));
    }
    hub.MetaClient->Dialogs->SendRewardNotification(items, "guildboss.seasonended");
    co_return;
}

// Stats and heroes are brought up to date at once, while the dialogs wait in the queue. Milestones
// decide which dialog it is: with any present the player's own prizes are shown, otherwise those
// of the guild.
void GuildReactions::HandleEvent(const GuildBossUnclaimedRewardsUpdatedEvent& event) {
    auto& menu = *hub.MetaClient->MenuQueue;
    hub.RefreshPlayerStats();
    hub.MetaClient->HeroesChanged();
    if (event.Milestones.empty()) menu.Add(MainMenuPage::Main, "Guild rewards", ShowGuildRewards(event.UnclaimedGuildRewards));
    else menu.Add(MainMenuPage::Main, "The titan's prizes", ShowMilestones(event.EventId, event.Milestones));
    OpenChestsLater(event.Chests);                                          // what they come from is told first
}

// Shows one dialog after another: the next event waits until the dialog before it is closing. An
// event without a reward gives no dialog and is passed over without a wait. News of the next boss
// comes after the last one.
Routine GuildReactions::ShowGuildRewards(SharedList<GuildBossEventProgress> finished) {
    for (auto& progress : finished) {
        ClientLog.Debug("EventId: {0}, Status: {1}, Kills: {2}, GuildId: {3}, GuildRank: {4}", progress->EventId, progress->Status,
                        progress->Kills, progress->GuildId, progress->GuildRank);
        auto dialog = SendGuildBossGuildRewardsNotification(*progress);
        while (dialog && !dialog->IsClosing()) co_yield Nothing;
    }
    hub.MetaClient->MainMenu->TrySendGuildBossAppearNotification();
}

// What the guild's place has brought; nothing below the last tier.
Platform::Ref<Notification> GuildReactions::SendGuildBossGuildRewardsNotification(const GuildBossEventProgress& progress) {
    auto& conf = hub.Game.Configs();
    GuildBossEventDataId id(progress.EventId.Get());
    auto* event = conf.guildBossEvents.Find(id);
    // An event that the configuration doesn't know is treated like a rank below the last tier: no
    // index, so no dialog.
    auto tier = event ? GuildBossEngine::GetGuildBossGuildRewardIndex(*event, progress.GuildRank) : std::nullopt;
    if (!tier) return {};
    // Looked up after the check above, since At expects an id that exists.
    auto& boss = *conf.monsters.At(hub.Game.Metagame().GuildBossEngine->GetCurrentGuildBossDataId(id));
    auto& reward = event->GuildRewardTiers.at(size_t(*tier));
    auto dialog =
        hub.NotificationHandler->Send(NotificationDataId("GuildBoss.GuildRewards"),
                                      {.Variables = {boss.Name()}, .Calls = {[this] { hub.RefreshPlayerStats(); }}, .AllowCancel = false,
                                       .ForceNew = true});
    // The handler may refuse to open a dialog; the empty reference tells the caller not to wait.
    if (!dialog) return {};
    if (auto place = dialog->Owner().Search("GuildPosition"))
        place->GetOrAdd<Platform::Text>().SetText(progress.GuildRank + 1);
    // Both parts are optional: a dialog whose layout lacks one is shown without it.
    if (auto items = dialog->Owner().Search("Rewards/RewardItems"))
        hub.MetaClient->Rewards->RefreshRewardItems(*items, conf.guildBossRewards.At(reward),
                                                    {.Id = Format("GuildBossGuildReward-{0}", reward), .Elements = boss.Elements});
    return dialog;
}

}
