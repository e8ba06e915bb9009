/*
 * Fills one scrolling list with rows for people who ask to be friends, for friends, and for
 * players followed. Populate hands only ids to the row templates; the callbacks given to those
 * templates look each person up again by id, so a row shows what the rules know at the time it is
 * drawn. The rows for friends and requests share ShowPerson, while followed players are drawn from
 * public info, which may be absent. Taps go back to the rules or open the panels of the meta
 * client.
 */
#include "client/screens/guild/friend_list.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/texts.h"
#include "engine/game/game.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::PublicPlayerInfo;

// One layout serves friends and followed players, so ShowFriend and ShowFollowed each switch both
// Remove and Profile on or off.
struct FriendList::Row : ViewOf<FriendList::Row> {
    static inline const Strings Of{"Menu/FriendLayout"};
    Link<Button> Touch{*this, ""}, Remove{*this, "RemoveButton", Optional}, Profile{*this, "ProfileButton", Optional};
    Link<Text> PlayerName{*this, "PlayerName"}, Rank{*this, "Rank"}, LastOnline{*this, "LastOnline"};
    Link<Object> HeroCard{*this, "HeroCard"};
};

// Inherits the links of Row, which lets ShowPerson fill a request as it fills a friend.
struct FriendList::RequestRow : ViewOf<FriendList::RequestRow, Row> {
    static inline const Strings Of{"Menu/FriendRequest"};
    Link<Object> RequestButtons{*this, "RequestButtons"}, HonorIcon{*this, "HonorIcon"};
    Link<Button> Accept{*this, "AcceptButton"}, Deny{*this, "DenyButton"};
    Link<Text> HonorAmount{*this, "HonorAmount"};
};

void FriendList::RegisterTypes(Types& types) {
    types.Add<FriendList>("FriendList")
        .Field("Friends", &FriendList::Friends)
        .Field("FriendRequests", &FriendList::FriendRequests)
        .Field("Following", &FriendList::Following)
        .Field("EmptyComponent", &FriendList::EmptyComponent);
}

FriendList::FriendList()
    : friends(std::make_unique<TemplateRows<FriendId, Row>>(*this, [this](auto& id, auto& row, int32_t) { ShowFriend(id, row); })),
      requests(std::make_unique<TemplateRows<FriendId, RequestRow>>(*this, [this](auto& id, auto& row, int32_t) { ShowRequest(id, row); })),
      followed(std::make_unique<TemplateRows<PlayerId, Row>>(*this, [this](auto& id, auto& row, int32_t) { ShowFollowed(id, row); })) {}
// Defaulted here because the templates are made over Row and RequestRow, which are complete types
// only in this file.
FriendList::~FriendList() = default;

// Dereferenced without a check: the list must stand in a world that has a ClientHandler.
ClientHandler& FriendList::Hub() const { return *ClientHandler::Of(World()); }

bool FriendList::Populate() {
    auto& rules = *Hub().Game.Metagame().FriendEngine;
    auto add = [&](auto& rows, FriendStatus status) {
        // Walks all ids once per status, so within a block the rows keep the order of FriendIds.
        // Each id must have an entry in Friends.
        for (auto& id : rules.FriendIds())
            if (rules.Friends().At(id)->Status == status) AddItem(rows, id);
    };
    if (FriendRequests) add(*requests, FriendStatus::Inviter);              // who waits for an answer is seen first
    if (Friends) add(*friends, FriendStatus::Friend);
    if (!Following) return true;
    for (auto& id : Hub().Game.Player().FollowedPlayers()) {
        auto info = rules.TryGetPlayerInfo(id.StringValue());
        // Without info the rank goes in as 0; ShowFollowed then shows the player as "Unknown".
        AddItem(*followed, id, info ? info->Rank : 0);
    }
    return true;
}

std::string FriendList::LastOnline(int64_t seconds) const {
    constexpr int64_t fiveYears = 157'680'000;                              // nobody knows
    // The limit is 5 x 365 x 86,400 seconds. Anything above it gives an empty text; what remains
    // fits the cast to int32_t below.
    if (seconds > fiveYears) return "";
    auto& metagame = Hub().Game.Metagame();
    return Format("{0}: {1}", metagame.GetLocalization("friends.lastonline"),
                  FormatToTime(metagame, int32_t(seconds), false, false, Str::TimeFormat::Short));
}

void FriendList::LeadToPlayer(Button& button, const std::string& player, const std::string& sound) {
    // The player's id is copied into the handler, since the tap comes long after the referenced
    // string may be gone.
    OnTap(button, [this, player] { Hub().MetaClient->PlayerInfo->OpenPlayerInfo(PlayerId(player)); }, sound);
}

void FriendList::ShowPerson(const Friend& person, Row& row) {
    row.PlayerName->SetText(ShownName(person.Name, person.BetaPlayer));
    row.Rank->SetText(person.Rank);
    auto* leader = Hub().Game.Metagame().HeroEngine->TryGetHero(person.HeroId);
    // Set both ways, so that a card hidden for somebody without a known hero comes back for the
    // next person.
    row.HeroCard->SetActive(leader != nullptr);
    if (!leader) return;
    Hub().HeroHandler->ShowFace(*row.HeroCard, leader->HeroDataId);
    // Keeps the hero's id and not the pointer, as the hero may have changed or gone by the time of
    // the tap.
    OnTap(row.HeroCard->GetOrAdd<Button>(), [this, id = leader->Id] { Hub().MetaClient->HeroInfo->OpenHeroInfo(id); });
}

void FriendList::ShowFriend(const FriendId& id, Row& row) {
    auto& rules = *Hub().Game.Metagame().FriendEngine;
    auto* found = rules.Friends().Find(id);
    if (!found) return;                                                     // removed; the list is about to be filled anew
    auto& person = **found;
    ShowPerson(person, row);
    row.LastOnline->SetText(LastOnline(rules.GetLastActiveSeconds(id)));
    row.Profile->Owner().SetActive(false);
    // Asked again although Populate chose by status: it may have changed between filling the list
    // and drawing the row.
    row.Remove->Owner().SetActive(person.Status == FriendStatus::Friend);
    OnTap(*row.Remove, [this, id] { GameExts::RemoveFriend(Hub().Game, id); }, "");          // the rules ask first
    LeadToPlayer(*row.Touch, id.StringValue());
}

void FriendList::ShowRequest(const FriendId& id, RequestRow& row) {
    auto& rules = *Hub().Game.Metagame().FriendEngine;
    auto* found = rules.Friends().Find(id);
    if (!found) return;
    auto& person = **found;
    ShowPerson(person, row);
    row.LastOnline->SetText(LastOnline(rules.GetLastActiveSeconds(id)));
    // Once the request is answered the status is no longer Inviter, and a redraw takes the buttons
    // away.
    row.RequestButtons->SetActive(person.Status == FriendStatus::Inviter);
    row.HonorAmount->SetText(person.CollectableHonor);
    // Amount and icon go together: with 0 honor both are hidden, with 1 or more both are seen.
    for (auto* part : {&row.HonorAmount->Owner(), &*row.HonorIcon}) part->SetActive(person.CollectableHonor >= 1);
    LeadToPlayer(*row.Touch, id.StringValue(), "");

    // Holds its own references to the buttons instead of the row, and checks them, because the
    // handlers below run later, when the row's objects may be gone.
    auto allow = [accept = Ref<Button>(*row.Accept), deny = Ref<Button>(*row.Deny)](bool value) {
        for (auto& button : {accept, deny})
            if (button) button->Interactable = value;
    };
    // Undoes a lock left by an earlier tap when the same row is drawn again.
    allow(true);
    OnTap(*row.Accept, [this, id, allow] {
        // Locks both buttons before the rules are called, so a second tap can't accept twice or
        // deny what was just accepted.
        allow(false);
        auto& rules = *Hub().Game.Metagame().FriendEngine;
        rules.AcceptFriend(id);
        // Looked up after the call, as accepting changes the entry. Still Inviter means refused,
        // and the buttons open again; a missing entry counts as not refused.
        auto* person = rules.Friends().Find(id);
        bool isRefused = person && (*person)->Status == FriendStatus::Inviter;          // the player has friends enough
        if (isRefused) allow(true);
        else World().The<Audio>().Play("UIReward", {.Variation = "Small"});
    }, "");
    OnTap(*row.Deny, [this, id, allow] {
        allow(false);
        GameExts::RemoveFriend(Hub().Game, id);
    }, "");
}

void FriendList::ShowFollowed(const PlayerId& id, Row& row) {
    auto& game = Hub().Game;
    auto info = game.Metagame().FriendEngine->TryGetPlayerInfo(id.StringValue());
    if (!info)
        info = std::make_shared<PublicPlayerInfo>(
            PublicPlayerInfo{.PlayerId = id.StringValue(),
                             .Name = "Unknown",
                             .Rank = 1,
                             .LeaderHeroDataId = game.Metagame().HeroEngine->GetDummyHeroDataId().StringValue()});
    row.PlayerName->SetText(ShownName(info->Name.Get(), info->BetaPlayer));
    row.Rank->SetText(info->Rank);
    // Clock and LastActive are in milliseconds: a difference of 90,000 gives 90 seconds. A
    // LastActive ahead of the clock counts as 0.
    row.LastOnline->SetText(LastOnline(std::max<int64_t>(0, game.Clock.Time() - info->LastActive) / 1000));
    HeroDataId leader(info->LeaderHeroDataId.Get());
    Hub().HeroHandler->ShowFace(*row.HeroCard, leader);
    // Opens the hero by data id, since this is another player's hero; ShowPerson uses the id of a
    // hero it could look up.
    OnTap(row.HeroCard->GetOrAdd<Button>(), [this, leader] { Hub().MetaClient->HeroInfo->OpenHeroInfo(leader); });
    row.Remove->Owner().SetActive(false);
    row.Profile->Owner().SetActive(true);
    for (auto* button : {&*row.Touch, &*row.Profile}) LeadToPlayer(*button, id.StringValue());
}

}
