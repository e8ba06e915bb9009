/*
 * Runs the guild page: it wires the page's controls once, then redraws parts of it as tabs open,
 * the app comes back or timers tick. Open records the chosen tab in openTab, and the refresh
 * methods read it to decide what to show. The feed is costly to restart and loses the reader's
 * place, so a restart is only marked in isFeedNew and carried out by BeginFeed when the page is
 * seen. RefreshTimers also notices when the player has joined or left a guild. Markers are counted
 * on demand from the rules, not stored here.
 */
#include "client/screens/guild/friends_client.h"

#include "client/screens/arena/pvp_season.h"
#include "client/screens/guild/feed_list.h"
#include "client/screens/guild/friend_list.h"
#include "client/screens/guild/guild_creation.h"
#include "client/screens/guild/guild_donations.h"
#include "client/screens/guild/guild_feed_list.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/guild/leaderboard_client.h"
#include "client/screens/guild/leaderboard_lists.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/share.h"
#include "client/shell/ui_screen.h"
#include "client/shell/word_filter.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "core/plain_text.h"
#include "core/setting.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/ui/input_field.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct FriendsClient::Parts : ViewOf<FriendsClient::Parts> {
    static inline const Strings Of{"Pages/Guild"};
    Link<TabManager> Tabs{*this, "Tabs"};
    Link<RollingNumber> HonorAmount{*this, "HonorAmount"}, GuildPointsAmount{*this, "GuildPointsAmount"};
    Link<Object> StartHeader{*this, "StartHeader"}, Icons{*this, "GuildHeader/Icons"}, ChatPanel{*this, "ChatPanel"};
    Link<InfoButton> BossClosed{*this, "BossClosed"};
    Link<Button> GuildHeader{*this, "GuildHeader"}, Boss{*this, "BossButton"}, CreateGuild{*this, "OpenCreateGuildButton"};
    Link<Text> Name{*this, "GuildHeader/Name"}, OnlineCount{*this, "OnlineCount"}, Trophies{*this, "Trophies"},
        CreationCost{*this, "OpenCreateGuildButton/Cost"};

    Link<GuildFeedList> Feed{*this, "FeedList"};
    Link<InputField> Chat{*this, "GuildChatInput"};
    Link<Button> Send{*this, "SendButton"}, AskForHelp{*this, "GuildFuseRequestButton"};
    Link<Object> AskText{*this, "GuildFuseRequestButton/Text"};
    Link<Text> AskTimer{*this, "GuildFuseRequestTimer"};

    Link<Text> FriendCount{*this, "FriendsHeader/Count"}, FollowCount{*this, "FollowHeader/Count"};
    Link<FriendList> Friends{*this, "FriendList"}, Following{*this, "FollowingList"};
    Link<Button> Invite{*this, "InviteButton"};
    Link<LeaderboardList> Guilds{*this, "GuildList"};
    Link<Text> SeasonText{*this, "HeaderDescription/Text"}, SeasonTimer{*this, "HeaderDescription/Timer"};
};

void FriendsClient::RegisterTypes(Types& types) {
    GuildFeedList::RegisterTypes(types);
    FriendList::RegisterTypes(types);
    types.Add<FeedList, UScrollList>("FeedList");
}

FriendsClient::FriendsClient(MetaClient& client) : ClientBase(client, ScreenType::Friends), parts(Bound<Parts>()) {
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { Open(tab.Id); });
    screen->Enabled.Add(*this, [this] {
        RefreshLists();                                                     // hours may have passed
        BeginFeed();
    });
    // Coming back to the app opens the current tab again as if it had been chosen, which refreshes
    // its data. Before a tab exists it does nothing.
    auto refresh = [this](bool isBack) {
        if (auto tab = parts->Tabs->CurrentTab(); tab && isBack) Open(tab->Id);
    };
    world.Focused.Add(*this, refresh);
    // The event tells whether the app pauses, the handler wants to know whether it is back, hence
    // the negation: paused = false refreshes, paused = true is ignored.
    world.Paused.Add(*this, [refresh](bool paused) { refresh(!paused); });
    OnTap(*parts->GuildHeader, [this] { meta.GuildInfo->OpenGuildInfoPanel(); });
    OnTap(*parts->Boss, [this] { hub.Handle(GoToGuildBossEvent()); });
    OnTap(*parts->CreateGuild, [this] { meta.GuildCreation->OpenCreateGuildPanel(); });
    parts->CreationCost->SetText(conf.globals->GuildCreationGoldCost);

    parts->Chat->OnChange.Add(*this, [this](auto&) { RefreshChatPanel(); });
    // The keyboard and the send button lead to the same method. Whichever comes second finds the
    // field emptied and sends nothing.
    parts->Chat->OnKeyboardDone.Add(*this, [this](auto&) { SendChat(); });
    OnTap(*parts->Send, [this] { SendChat(); }, "");
    OnTap(*parts->AskForHelp, [this] { meta.GuildDonations->OpenFuseRequestSelection(); });
    OnTap(*parts->Invite, [this] { Invite(); });
    // Invite builds its link from this setting, so without a host the button is hidden. It is read
    // once, when the page is made.
    parts->Invite->Owner().SetActive(!Setting("QOR_REFERRAL_HOST").empty());

    // Nobody is counted twice: CountInviters takes only the status Inviter, CountGifts only
    // Friend. Two requests and one gift show 3.
    hub.MarkerManager->Add("Feed", [this] { return CountInviters() + CountGifts(); });
    hub.MarkerManager->Add("Gifts", [this] { return CountGifts(); });
    hub.MarkerManager->Add("Friends", [this] { return CountInviters(); });
}
FriendsClient::~FriendsClient() = default;

int32_t FriendsClient::CountInviters() const {
    auto asks = [](auto& one) { return one.second->Status == FriendStatus::Inviter; };
    return int32_t(std::ranges::count_if(metagame.FriendEngine->Friends(), asks));
}

// What the feed has for the player: honor of friends, and help that has come.
int32_t FriendsClient::CountGifts() const {
    int32_t count = 0;
    // Adds 1 for each friend with honor to collect, however much it is.
    for (auto& [id, person] : metagame.FriendEngine->Friends()) count += person->Status == FriendStatus::Friend && person->CollectableHonor > 0;
    auto fuse = metagame.GuildFuseEngine->FindFuseRequest(player.Id());
    auto revive = metagame.MazeEngine->GetActiveReviveRequest();
    // Either request may be absent, so each is checked before it is asked whether it is complete.
    // Two friends with honor, a complete fuse request and no revive request give 2 + 1 + 0 = 3.
    return count + (fuse && fuse->IsComplete(conf, game.Clock)) + (revive && MazeEngine::IsReviveRequestCompleted(*revive));
}

// --- its pages ---

void FriendsClient::ShowPage() {
    // openTab is empty until the first tab has opened, and then there is no activity to name.
    if (hub.IsRunning && !openTab.empty()) meta.SetActivityUI(MetaClient::TabIdToActivityUI(openTab));
    metagame.FriendEngine->RequestFriendInfos();
    meta.TutorialClient->NextSlideOnAction("GoToGuild");
    metagame.VoucherEngine->MarkFeedViewed();
    // Catches up on a restart that was asked for while the page was hidden.
    BeginFeed();
}


void FriendsClient::Open(const std::string& tab) {
    // Set first, because the refresh methods called below compare against it.
    openTab = tab;
    // A tab can open while the page itself isn't in view. The activity is then left alone, and the
    // feed isn't marked as viewed.
    bool isSeen = meta.Navigation->Shows(MainMenuPage::Guild);
    if (isSeen) meta.SetActivityUI(MetaClient::TabIdToActivityUI(tab));
    RefreshPlayer();
    // Only the header: passing true would restart the feed and throw the reader back each time the
    // tab opens.
    RefreshFeedMenu(false);
    if (tab == "Feed") {
        ClientLog.Debug("Current Tab: {0}", meta.Navigation->CurrentTab());
        if (isSeen) metagame.VoucherEngine->MarkFeedViewed();
    }
    if (tab == "Friends") RefreshFriendsMenu(true);
    if (tab != "Leaderboard") return;
    metagame.GuildEngine->LoadGuildPvPLeaderboard();
    RefreshGuildLeaderboard();
    // Fills in the season's text and time at once, as RefreshTimers skips them on other tabs.
    RefreshTimers();
}

void FriendsClient::RefreshPlayer() {
    parts->HonorAmount->Roll(player.Honor());
    parts->GuildPointsAmount->Roll(player.GuildPoints());
}

void FriendsClient::RefreshLists() {
    parts->Feed->Refresh();
    parts->Friends->Refresh();
    parts->Following->Refresh();
    meta.GuildInfo->RefreshMembers();
    meta.LeaderboardClient->RefreshFriends();
    RefreshCreation();
    // Last, since the requests and gifts it counts belong to the same data the lists have just
    // been refreshed from.
    hub.MarkerManager->RefreshAllMarkers("Feed");
}

// --- the feed ---

GuildFeedList& FriendsClient::Feed() const { return *parts->Feed; }

void FriendsClient::RefreshFeedMenu(bool refreshFeed) {
    auto& guild = *metagame.GuildEngine;
    // The two headers exclude each other and appear only on the feed tab, while the chat panel
    // depends on membership alone. RefreshTimers relies on that to see a change.
    bool isMember = guild.IsGuildMember(), isFeed = openTab == "Feed";
    parts->StartHeader->SetActive(isFeed && !isMember);
    parts->GuildHeader->Owner().SetActive(isFeed && isMember);
    parts->ChatPanel->SetActive(isMember);
    parts->CreateGuild->Owner().SetActive(!isMember);
    // The guild's state is dereferenced below, so it is read for members only.
    if (isMember) {
        parts->Name->SetText(AsPlainText(guild.GuildState()->Name.Get()));
        int32_t members = guild.GetGuildMemberCount();                      // somebody may have left since the server told who is there
        // With 12 reported online and 10 members left it shows 10/10.
        parts->OnlineCount->SetText(Format("{0}/{1}", std::min(guild.GuildOnlineMembers, members), members));
        parts->Trophies->SetText(guild.GetGuildTrophies());
        RefreshGuildIcons(*parts->Icons, guild.GetGuildIcons());
        RefreshChatPanel();
    }
    hub.MarkerManager->RefreshAllMarkers("Feed");
    if (!refreshFeed) return;
    // Marked before the attempt: if the page isn't seen, BeginFeed returns at once and the mark
    // stays for ShowPage or the next time the screen is enabled.
    isFeedNew = true;
    BeginFeed();
}

// A guild's talk is read from the end, the offers to join one from the beginning.
void FriendsClient::BeginFeed() {
    if (!isFeedNew || !IsSeen()) return;
    // Cleared only after the check above, so each restart that was asked for happens once, and
    // several asked for while hidden become one.
    isFeedNew = false;
    bool isMember = metagame.GuildEngine->IsGuildMember();
    auto& view = *parts->Feed->Get<WexlScrollRect>();
    view.BottomGlue = isMember;
    // Vertical position 0 is the end of the list, 1 its beginning. Both settings must be made
    // before the list is filled and its position reset, or a player who has just joined would
    // start at the wrong end.
    view.DefaultResetPosition = {0, isMember ? 0.0f : 1.0f};
    parts->Feed->Init();
    parts->Feed->ResetPosition();
}

void FriendsClient::RefreshChatPanel() {
    bool isWriting = !parts->Chat->GetText().empty();
    // Whole seconds, rounded down: 1,500 ms gives 1 and shows the timer, 999 ms gives 0 and counts
    // as ready.
    auto seconds = int32_t(metagame.GuildFuseEngine->MilliSecondsUntilNextGuildFuseRequest() / 1000);
    parts->Send->Owner().SetActive(isWriting);
    parts->AskForHelp->Owner().SetActive(!isWriting);
    // The wait may be over while a request is still open. The button then shows its text instead
    // of the timer, but can't be tapped.
    parts->AskForHelp->Interactable = seconds < 1 && !metagame.GuildFuseEngine->HasActiveFuseRequest();
    parts->AskText->SetActive(seconds < 1);
    parts->AskTimer->Owner().SetActive(seconds >= 1);
    parts->AskTimer->SetText(
        Format("{0}: {1}", Localized("word.in"), FormatToTime(metagame, seconds, false, false, Str::TimeFormat::Short)));
}

void FriendsClient::SendChat() {
    std::string text = parts->Chat->GetText();
    if (text.empty()) return;
    PostGuildChatMessage(text, true);
    // Emptied even when the filter left nothing to send, so a rejected text doesn't stay in the
    // field.
    parts->Chat->SetText("");
}

void FriendsClient::PostGuildChatMessage(const std::string& message, bool refreshLists) {
    auto text = world.The<WordFilter>().Filter(message);
    if (text.empty()) return;
    metagame.GuildEngine->GuildChat(text);
    if (refreshLists) RefreshLists();
}

// --- friends ---

void FriendsClient::RefreshFriendsMenu(bool feed) {
    // Other tabs don't show these counts; Open calls this again when the tab is chosen.
    if (openTab != "Friends") return;
    auto& friends = *metagame.FriendEngine;
    parts->FriendCount->SetText(Format("{0} {1}/{2}", Localized("guild.Friends"), friends.GetFriendCount(), friends.GetMaxFriends()));
    parts->FollowCount->SetText(
        Format("{0} {1}/{2}", Localized("guild.Following"), player.FollowedPlayerCount(), conf.globals->FollowMaxCount));
    if (!feed) return;
    parts->Friends->Init();
    parts->Following->Init();
}

void FriendsClient::Invite() {
    auto link = Format("https://{0}/?ref={1}", Setting("QOR_REFERRAL_HOST"), player.Id());
    world.The<Share>().ShareUrl(player.Name(), link, "", Localized("word.invitefriends"));
}

// --- how the guilds stand ---

void FriendsClient::RefreshGuildLeaderboard() { parts->Guilds->Init(); }

void FriendsClient::RefreshCreation() {
    auto& guild = *metagame.GuildEngine;
    // While a guild is awaited no second one can be started, unless the wait is overdue; otherwise
    // an answer that never came would block the button for good.
    parts->CreateGuild->Interactable = !guild.IsAwaitingGuild() || guild.IsGuildOverdue();
}

void FriendsClient::RefreshTimers() {
    RefreshCreation();
    bool hasTitan = !metagame.GuildBossEngine->GetActiveGuildBossEvent().IsEmpty();
    // Needs both a running event and a player who has unlocked it. With no event the info names
    // the missing season; with an event but no unlock, it names the unlock.
    parts->Boss->Interactable = hasTitan && player.GuildBossUnlocked();
    parts->BossClosed->Owner().SetActive(!parts->Boss->Interactable);       // says why, when touched
    parts->BossClosed->SetInfoId(hasTitan ? "GuildBoss.Unlock" : "GuildBoss.NoSeason");
    bool isMember = metagame.GuildEngine->IsGuildMember();
    // The panel's state doubles as the membership last drawn. RefreshFeedMenu sets it anew, so
    // this runs once per change, on joining as well as on leaving.
    if (parts->ChatPanel->ActiveSelf() != isMember) {                       // sent away by a leader: the rules don't tell of it
        meta.GuildDonations->Close();
        RefreshFeedMenu(true);
    }
    // Keeps the countdown to the next request for help moving.
    if (isMember) RefreshChatPanel();
    if (openTab != "Leaderboard") return;
    bool hasSeason = !metagame.PvPEngine->PvPSeasonId().IsEmpty();
    parts->SeasonText->SetText(hasSeason ? Localized("word.tournament.ends") : "");
    parts->SeasonTimer->SetText(meta.PvPSeason->TimeLeft(Str::TimeFormat::Full));
}

}
