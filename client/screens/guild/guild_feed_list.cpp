/*
 * Fills the guild's scroll list and draws its talk, news and join requests. Awake makes one kind
 * of row for each sort of item, Populate hands the items from the rules to these kinds, and a kind
 * calls its Show method to fill the row of an item. The Show methods share a few helpers: Mark
 * labels the row, InfoOf finds the player, LeadToPlayer and ShowHero set what a tap opens.
 * ChatOnly cuts this short: Populate stops after the feed, and players and heroes open nothing.
 */
#include "client/screens/guild/guild_feed_list.h"

#include "client/screens/guild/feed_list.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::GuildFeedEntry;
using Pb::Game::GuildFeedEntryType;
using Pb::Game::GuildType;
using Pb::Game::MazeGuildReward;
using Pb::Game::MazeReviveRequest;
using Pb::Game::PublicGuildState;
using Pb::Game::PublicPlayerInfo;

// Three templates share this row, so links that one of them may lack are Optional and ShowChat
// tests them. Message and TimeStamp are used untested and must be in all three.
struct GuildFeedList::ChatRow : ViewOf<GuildFeedList::ChatRow> {
    static inline const Strings Of{"ChatFeed", "PlayerChatFeed", "SystemChatFeed"};
    Link<Text> PlayerName{*this, "PlayerName", Optional}, Message{*this, "Message"}, TimeStamp{*this, "TimeStamp"};
    Link<Object> HeroCard{*this, "HeroCard", Optional};
    Link<Button> Touch{*this, "", Optional};
};

struct GuildFeedList::JoinRow : ViewOf<GuildFeedList::JoinRow> {
    static inline const Strings Of{"GuildJoinRequestLayout"};
    Link<Button> Touch{*this, ""}, Approve{*this, "ApproveButton"}, Deny{*this, "DenyButton"};
    Link<Text> PlayerName{*this, "PlayerName"}, PlayerRank{*this, "PlayerRank"}, Message{*this, "Message"};
    Link<Object> HeroCard{*this, "HeroCard"}, Buttons{*this, "Buttons"};
};

GuildFeedList::GuildFeedList() = default;
GuildFeedList::~GuildFeedList() = default;

void GuildFeedList::RegisterTypes(Types& types) {
    types.Add<FeedElement>("FeedElement");
    types.Add<GuildFeedList>("GuildFeedList")
        .Field("ChatOnly", &GuildFeedList::ChatOnly)
        .Field("EmptyComponent", &GuildFeedList::EmptyComponent);
}

// Populate dereferences the kinds without a test, so all must be made before the list is first
// filled. The three kinds of talk differ only in their template.
void GuildFeedList::Awake() {
    DynamicScrollList::Awake();
    Make(ownTalk, &GuildFeedList::ShowChat, "PlayerChatFeed");
    Make(talk, &GuildFeedList::ShowChat, "ChatFeed");
    Make(news, &GuildFeedList::ShowChat, "SystemChatFeed");
    Make(joinRequests, &GuildFeedList::ShowJoinRequest);
    MakeOfferRows();
}

ClientHandler& GuildFeedList::Hub() const { return *ClientHandler::Of(World()); }
MetaClient& GuildFeedList::Meta() const { return *Hub().MetaClient; }
Metagame& GuildFeedList::Rules() const { return Hub().Game.Metagame(); }
std::string GuildFeedList::Localized(std::string_view key) const { return Rules().GetLocalization(key); }

// --- what it lists: first all that has a time, the oldest on top, then what waits for the player -------------------------------------

bool GuildFeedList::Populate() {
    // The day's margin keeps a priority negative even for an entry stamped some hours ahead of the
    // game's clock.
    int64_t tomorrow = Hub().Game.Clock.Time() + DayMs;                     // times up to there come before all without one
    AddFeed(tomorrow);
    if (ChatOnly) return true;
    bool isMember = Rules().GuildEngine->IsGuildMember();
    if (!isMember) AddSuggestions();
    AddHelp(tomorrow);
    AddRewards();
    if (!isMember) AddItem(*letter, "");
    return true;
}

static bool IsAnswer(GuildFeedEntryType type) {
    using enum GuildFeedEntryType;
    return type == join_request_approved || type == join_request_denied || type == join_request_expired;
}

// Sorts each entry into the kind that draws it. A type the switch doesn't name counts as talk, so
// a new one shows up there until it gets a case.
void GuildFeedList::AddFeed(int64_t tomorrow) {
    using enum GuildFeedEntryType;
    auto& feed = Rules().GuildEngine->GuildFeed();
    auto self = Hub().Game.Player().Id().StringValue();
    for (auto& entry : feed) {
        // Only something later about the same player answers a request: the answer has him as its
        // target, the request as its sender. Asked at 100, denied at 200 and asked again at 300,
        // he is listed once, with the second request.
        auto answersIt = [&](auto& other) {
            return other->TargetPlayerId == entry->PlayerId && IsAnswer(other->EntryType) && other->Timestamp > entry->Timestamp;
        };
        // An entry of an hour ago gets -3,600,000 - 86,400,000 = -90,000,000, one of this moment
        // -86,400,000. The older is the lower, and both stay below the 0 of the player's own
        // requests for help.
        int64_t priority = entry->Timestamp - tomorrow;
        switch (entry->EntryType) {
            case join:
            case leave:
            case kick:
            case promoted:
            case demoted:
            case join_request_approved:
            case join_request_denied: AddItem(*news, entry, priority); break;
            case join_request:
                if (std::ranges::none_of(feed, answersIt)) AddItem(*joinRequests, entry, priority);
                break;
            default: AddItem(entry->PlayerId == self ? *ownTalk : *talk, entry, priority);
        }
    }
}

void GuildFeedList::AddSuggestions() {
    auto& guilds = *Rules().GuildEngine;
    auto& globals = *Rules().Conf.globals;
    int32_t count = 0;
    // Runs over a copy, so the loop stays valid should a lookup change the suggestions. An id
    // without a known guild is skipped and doesn't count.
    for (auto& id : std::vector(guilds.GuildSuggestions)) {
        auto guild = guilds.TryGetPublicGuildInfo(id);
        // There must be a member and a free place: with a maximum of 30, guilds of 1 to 29 pass.
        // Closed ones are left out here, and ShowGuild has no button for them.
        if (guild && guild->MemberCount >= 1 && guild->MemberCount < globals.GuildMaxMemberCount && guild->Type != GuildType::closed &&
            guild->RankRequirement <= Hub().Game.Player().Level()) {
            AddItem(*suggestions, guild);
            count++;
        }
        if (count >= globals.GuildSuggestionCount) return;
    }
}

// The player's own request stays listed when complete, since its row holds the button to collect.
// Somebody else's goes once it is complete or the player has given. The own one gets 0 in place of
// a time, which puts it behind the timed ones.
void GuildFeedList::AddHelp(int64_t tomorrow) {
    auto own = Hub().Game.Player().Id();
    for (auto& request : Rules().GuildFuseEngine->GuildFuseRequests()) {
        bool isOwn = request->RequesterId == own, isOver = request->IsComplete(Rules().Conf, Hub().Game.Clock);
        bool hasGiven = std::ranges::find(request->DonatorIds, own) != request->DonatorIds.end();
        if (isOwn || (!isOver && !hasGiven)) AddItem(*fuseRequests, request, isOwn ? 0 : request->CreatedAt - tomorrow);
    }
    for (auto& request : Rules().MazeEngine->GetReviveRequests()) {
        bool isOwn = request->RequesterId == own.StringValue(), isOver = MazeEngine::IsReviveRequestCompleted(*request);
        bool hasGiven = FindRecord(request->Donations, &Pb::Game::MazeReviveDonation::DonatorId, own.StringValue()) != nullptr;
        if (isOwn || (!isOver && !hasGiven)) AddItem(*reviveRequests, request, isOwn ? 0 : TimeOf(request->CreatedAt) - tomorrow);
    }
}

void GuildFeedList::AddRewards() {
    for (auto& bundle : Rules().MazeEngine->GetBundledGuildRewards()) AddItem(*mazeRewards, bundle);
    auto& friends = *Rules().FriendEngine;
    for (auto& id : friends.FriendIds()) {
        auto& person = *friends.Friends().At(id);
        if (person.Status == FriendStatus::Friend && person.CollectableHonor >= 1) AddItem(*thanks, id);
    }
}

// --- people -------------------------------------------------------------------------------------------------------------------------

void GuildFeedList::Mark(Object& row, std::string id, int32_t priority, std::string player, int64_t time) {
    // A row marked before keeps its element, so all four fields are written each time, player and
    // time too when the caller gives none.
    auto& element = row.GetOrAdd<FeedElement>();
    element.Id = std::move(id);
    element.Priority = priority;
    element.PlayerId = std::move(player);
    element.TimeStamp = time;
}

// Never gives null: for somebody unknown it makes up an info with the word for unknown, rank 1 and
// no leader. With ask it also has the real one fetched, which comes too late for this result.
std::shared_ptr<const PublicPlayerInfo> GuildFeedList::InfoOf(const std::string& player, bool ask) {
    constexpr int64_t patience = 5'000;                                     // each answer fills all rows anew
    auto& friends = *Rules().FriendEngine;
    if (auto known = friends.TryGetPlayerInfo(player)) return known;
    int64_t now = Hub().Game.Clock.Time();
    // Somebody not asked for yet has 0 in the map, so the first question goes out at once. Writing
    // through the reference starts the wait: after a question at 100,000, a redraw at 104,000 is
    // silent and one at 105,001 asks again.
    if (auto& asked = askedAt[player]; ask && now - asked > patience) {
        asked = now;
        friends.FetchPlayerInfo(player);
    }
    return std::make_shared<PublicPlayerInfo>(PublicPlayerInfo{.PlayerId = player, .Name = Localized("word.unknown"), .Rank = 1});
}

void GuildFeedList::LeadToPlayer(Button& button, const std::string& player) {
    // Cleared rather than left alone, so that a row which had a tap before doesn't keep it.
    if (ChatOnly) return button.OnClick.Clear();
    OnTap(button, [this, player] { Meta().PlayerInfo->OpenPlayerInfo(PlayerId(player)); });
}

void GuildFeedList::ShowHero(Object& place, const std::string& hero) {
    Hub().HeroHandler->ShowFace(place, HeroDataId(hero));
    if (!ChatOnly) OnTap(place.GetOrAdd<Button>(), [this, hero] { Meta().HeroInfo->OpenHeroInfo(HeroDataId(hero)); });
}

// --- talk and news ------------------------------------------------------------------------------------------------------------------

struct FeedNews {
    GuildFeedEntryType Type;
    const char *Id, *Text;
    bool IsOfOther = false;                                                 // the text names whom it happened to
};
// ShowChat takes a type that isn't listed for a typed message. Where the last value is true, the
// localized text needs a place for the target's name.
static constexpr FeedNews allNews[] = {
    {GuildFeedEntryType::join, "JoinMessage", "feed.joinmessage"},
    {GuildFeedEntryType::leave, "LeaveMessage", "feed.leavemessage"},
    {GuildFeedEntryType::kick, "KickMessage", "feed.kickmessage", true},
    {GuildFeedEntryType::promoted, "PromotedMessage", "feed.promotedmessage", true},
    {GuildFeedEntryType::demoted, "DemotedMessage", "feed.demotedmessage", true},
    {GuildFeedEntryType::join_request_approved, "JoinRequestApprovedMessage", "feed.joinrequestapprovedmessage", true},
    {GuildFeedEntryType::join_request_denied, "JoinRequestDeniedMessage", "feed.joinrequestdeniedmessage", true},
    {GuildFeedEntryType::join_request_expired, "JoinRequestExpiredMessage", "feed.joinrequestexpiredmessage"},
};

void GuildFeedList::ShowChat(ChatRow& row, const Entry& entry) {
    auto* news = std::ranges::find(allNews, GuildFeedEntryType(entry->EntryType), &FeedNews::Type);
    bool isNews = news != std::end(allNews);
    Mark(row.Root(), isNews ? news->Id : "ChatMessage", 0, entry->PlayerId, entry->Timestamp);
    auto info = Rules().FriendEngine->TryGetPlayerInfo(entry->PlayerId);
    if (row.PlayerName) row.PlayerName->SetText(ShownName(entry->PlayerName.Get(), info && info->BetaPlayer));
    if (row.HeroCard) Hub().HeroHandler->ShowFace(*row.HeroCard, HeroDataId(info ? info->LeaderHeroDataId.Get() : ""));
    if (row.Touch) LeadToPlayer(*row.Touch, entry->PlayerId);
    // News starts from a localized pattern, talk from what the player typed. Typed words and the
    // target's name go through AsPlainText, the pattern itself doesn't.
    auto words = isNews ? Localized(news->Text) : AsPlainText(entry->Message.Get());
    row.Message->SetText(isNews && news->IsOfOther ? Format(words, AsPlainText(entry->TargetPlayerName.Get())) : words);
    // Cut to whole seconds before the cast, 90,500 to 90. As milliseconds, an age of 25 days would
    // no longer fit 32 bits.
    auto age = int32_t((Hub().Game.Clock.Time() - entry->Timestamp) / 1000);
    row.TimeStamp->SetText(FormatToTime(Rules(), age, false, false, Str::TimeFormat::Short));
}

void GuildFeedList::ShowJoinRequest(JoinRow& row, const Entry& entry) {
    std::string player = entry->PlayerId;
    // Asks for missing info, since rank and leader matter to whoever decides. Until it comes, the
    // row shows rank 1 and the hero named below.
    auto info = InfoOf(player, true);
    Mark(row.Root(), "GuildJoinRequest", 0, player, entry->Timestamp);
    row.PlayerName->SetText(ShownName(entry->PlayerName.Get(), info->BetaPlayer));
    row.PlayerRank->SetText(info->Rank);
    row.Message->SetText(AsPlainText(entry->Message.Get()));
    LeadToPlayer(*row.Touch, player);
    constexpr auto nobodyYet = "hero118";                                   // until the player's leader is known
    ShowHero(*row.HeroCard, info->LeaderHeroDataId.Get().empty() ? nobodyYet : info->LeaderHeroDataId);
    auto& guild = *Rules().GuildEngine;
    // The second test keeps the buttons away when the row is drawn again after an answer that the
    // feed doesn't hold yet.
    row.Buttons->SetActive(guild.IsGuildLeader() && !guild.HasAnsweredJoinRequest(player));
    // The tap comes long after this method has ended, so the inner lambda copies the player and
    // the method to call. The buttons are held as a Ref and tested after the call, because the row
    // may be gone by then.
    auto answer = [&](Button& button, void (GuildEngine::*call)(const std::string&)) {
        OnTap(button, [this, player, call, buttons = Ref<Object>(*row.Buttons)] {
            (*Rules().GuildEngine.*call)(player);
            if (buttons) buttons->SetActive(false);
        });
    };
    answer(*row.Approve, &GuildEngine::ApproveGuildJoinRequest);
    answer(*row.Deny, &GuildEngine::DenyGuildJoinRequest);
}

}
