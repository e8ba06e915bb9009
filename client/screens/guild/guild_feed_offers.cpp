/*
 * Draws the rows with a button to give, join or collect, and does what those buttons start.
 * MakeOfferRows ties each kind of item to its Show method. Requests for heroes and for revival are
 * both brought into one form, Help, which ShowHelp draws; giving is passed on to GuildDonations,
 * joining to GuildInfo. Collecting goes to the rules first and then through Collected, which
 * refreshes the lists and the player's stats. The two Find methods go the other way, from a player
 * to the row that shows his request.
 */
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_donations.h"
#include "client/screens/guild/guild_feed_list.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/heroes/fusion_client.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/audio/audio.h"

// The feed's rows in which somebody asks for something or has something to give.
namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::GuildType;
using Pb::Game::MazeReviveRequest;
using Pb::Game::PublicGuildState;

// Mark writes these into the row's FeedElement; they are not the priorities that AddItem gets.
// Names without a number count on from the one before, so OwnReviveRequest is 402 and MazeRewards
// 403.
enum Priority : int32_t { Suggestion = 250, OwnFuseRequest = 401, OwnReviveRequest, MazeRewards, Thanks = 500, Letter = 600 };

// Both kinds of request for help use this row, and no link is Optional, so both templates must
// have all these names. Make takes the first template unless told otherwise, which is why revive
// requests name theirs.
struct GuildFeedList::HelpRow : ViewOf<GuildFeedList::HelpRow> {
    static inline const Strings Of{"GuildFuseRequestLayout", "GuildMazeReviveLayout"};
    Link<Button> PlayerInfo{*this, "PlayerInfo"}, Donate{*this, "DonateButton"}, Collect{*this, "CollectButton"};
    Link<Text> PlayerName{*this, "PlayerName"}, PlayerRank{*this, "PlayerRank"}, Requirement{*this, "Requirement"};
    Link<Object> HeroCard{*this, "HeroCard"}, FriendStatus{*this, "FriendStatus"};
    Link<ProgressBar> Meter{*this, "Meter"};
    Link<InfoButton> Info{*this, "InfoButton"};
};

struct GuildFeedList::GuildRow : ViewOf<GuildFeedList::GuildRow> {
    static inline const Strings Of{"Menu/GuildListLayout"};
    Link<Button> Touch{*this, ""}, Join{*this, "JoinButton"}, SendRequest{*this, "SendJoinRequestButton"};
    Link<Text> Name{*this, "Name"}, MemberCount{*this, "MemberCount"};
    Link<Object> Icons{*this, "GuildIcons"};
};

struct GuildFeedList::LetterRow : ViewOf<GuildFeedList::LetterRow> {
    static inline const Strings Of{"Menu/GuildSendJoinRequestLayout"};
    Link<Button> Request{*this, "RequestButton"};
};

struct GuildFeedList::FriendRow : ViewOf<GuildFeedList::FriendRow> {
    static inline const Strings Of{"Menu/FriendReward"};
    Link<Button> Touch{*this, ""}, Collect{*this, "CollectButton"};
    Link<Text> PlayerName{*this, "PlayerName"}, Rank{*this, "Rank"}, HonorAmount{*this, "HonorAmount"};
    Link<Object> HeroCard{*this, "HeroCard"};
};

struct GuildFeedList::MazeRow : ViewOf<GuildFeedList::MazeRow> {
    static inline const Strings Of{"GuildMazeRewardLayout"};
    Link<Button> PlayerInfo{*this, "PlayerInfo"}, Collect{*this, "CollectButton"};
    Link<Text> PlayerName{*this, "PlayerName"}, PlayerRank{*this, "PlayerRank"}, Gems{*this, "Gems/Amount"},
        MazePoints{*this, "MazePoints/Amount"};
    Link<InfoButton> Info{*this, "InfoButton"};
};

void GuildFeedList::MakeOfferRows() {
    Make(fuseRequests, &GuildFeedList::ShowFuseRequest);
    Make(reviveRequests, &GuildFeedList::ShowReviveRequest, "GuildMazeReviveLayout");
    Make(suggestions, &GuildFeedList::ShowGuild);
    Make(letter, &GuildFeedList::ShowLetter);
    Make(thanks, &GuildFeedList::ShowFriend);
    Make(mazeRewards, &GuildFeedList::ShowMazeRewards);
    // Tells by an id whom or which guild an item is about. Requests go by who asks, suggestions by
    // the guild, maze rewards by who earned them.
    fuseRequests->Subject = [](auto& request) { return request->RequesterId.StringValue(); };
    reviveRequests->Subject = [](auto& request) { return request->RequesterId.Get(); };
    suggestions->Subject = [](auto& guild) { return guild->GuildId.Get(); };
    // A bundle must hold at least one reward, as at(0) throws on an empty one. The first speaks
    // for all, since a bundle belongs to one member.
    mazeRewards->Subject = [](auto& rewards) { return rewards.at(0)->RewarderId.Get(); };
}

// --- who asks for help --------------------------------------------------------------------------------------------------------------

struct GuildFeedList::Help {
    // What ShowHelp needs to know of a request, whichever kind it is. The caller decides when it
    // is complete and how progress reads, because the two kinds measure these differently.
    std::string Id, Requester, Hero;
    int64_t CreatedAt = 0, Given = 0, Needed = 0;
    bool IsComplete = false, HasGiven = false;
    std::string Progress;
    InfoDataId Explained;
    std::vector<Value> Explanation;
    // Both must be set: the taps in ShowHelp call them without a test. Collect runs on this list,
    // Donate on the donation panels.
    void (GuildFeedList::*Collect)() = nullptr;
    void (GuildDonations::*Donate)(const PlayerId&) = nullptr;
};

void GuildFeedList::ShowFuseRequest(HelpRow& row, const Shared<FuseRequest>& request) {
    auto own = Hub().Game.Player().Id();
    std::string names;
    // Asks the server for nobody: a donator whose info isn't known appears under the word for
    // unknown. The first name goes in bare, each further one behind a comma.
    for (auto& donator : request->DonatorIds)
        names += Format(names.empty() ? "{0}" : ", {0}", AsPlainText(InfoOf(donator.StringValue())->Name.Get()));
    auto helpers = Format("{0}\n{1}", Localized("guild.donators"), names.empty() ? Localized("guild.no_donators") : names);
    // Donations may go past the goal, but the text doesn't: 120 given of 100 reads 100/100.
    int32_t given = std::min(request->DonatedExperience, request->RequiredExperience);
    ShowHelp(row, {.Id = "GuildFuseRequest",
                   .Requester = request->RequesterId.StringValue(),
                   .Hero = request->HeroDataId.StringValue(),
                   .CreatedAt = request->CreatedAt,
                   .Given = request->DonatedExperience,
                   .Needed = request->RequiredExperience,
                   .IsComplete = request->IsComplete(Rules().Conf, Hub().Game.Clock),
                   .HasGiven = std::ranges::find(request->DonatorIds, own) != request->DonatorIds.end(),
                   .Progress = Format("{0}/{1}", given, request->RequiredExperience),
                   .Explained = InfoDataId("Guild.FuseRequest"),
                   .Explanation = {helpers},
                   .Collect = &GuildFeedList::CollectExperience,
                   .Donate = &GuildDonations::OpenHeroDonateSelection});
}

void GuildFeedList::ShowReviveRequest(HelpRow& row, const Shared<MazeReviveRequest>& request) {
    // Held in 64 bits, so that given * 100 has room. The percentage is rounded down: 199 of 200
    // reads 99%, and 100% appears only when the request is complete. With nothing needed the
    // division is skipped and it reads 0%, though the request counts as complete.
    int64_t given = request->ReceivedHeal, needed = request->RequiredHeal;
    auto own = Hub().Game.Player().Id().StringValue();
    ShowHelp(row, {.Id = "GuildReviveRequest",
                   .Requester = request->RequesterId,
                   .Hero = request->HeroDataId,
                   .CreatedAt = TimeOf(request->CreatedAt),
                   .Given = given,
                   .Needed = needed,
                   .IsComplete = given >= needed,
                   .HasGiven = FindRecord(request->Donations, &Pb::Game::MazeReviveDonation::DonatorId, own) != nullptr,
                   .Progress = Format("{0}%", needed > 0 ? given * 100 / needed : 0),
                   .Explained = InfoDataId("Maze.ReviveRequest"),
                   .Collect = &GuildFeedList::CollectRevived,
                   .Donate = &GuildDonations::OpenReviveDonateSelection});
}

void GuildFeedList::ShowHelp(HelpRow& row, const Help& help) {
    PlayerId requester(help.Requester);
    auto info = InfoOf(help.Requester);
    bool isOwn = requester == Hub().Game.Player().Id();
    // Null for somebody who isn't in the friend list. Being in it is not enough for the friend
    // mark either, the status has to be Friend as well.
    auto* person = Rules().FriendEngine->Friends().Find(FriendId(help.Requester));
    // The priority hangs on the spelling of the Id: an own request whose Id isn't exactly
    // GuildFuseRequest is ranked as a revive request. Those of others get 0.
    Mark(row.Root(), help.Id, !isOwn ? 0 : help.Id == "GuildFuseRequest" ? OwnFuseRequest : OwnReviveRequest, help.Requester, help.CreatedAt);
    row.PlayerName->SetText(ShownName(info->Name.Get(), info->BetaPlayer));
    row.PlayerRank->SetText(info->Rank);
    LeadToPlayer(*row.PlayerInfo, help.Requester);
    ShowHero(*row.HeroCard, help.Hero);
    row.FriendStatus->SetActive(person && (*person)->Status == FriendStatus::Friend);
    row.Meter->SetInstant(float(help.Given), float(help.Needed), 0);
    row.Requirement->SetText(help.Progress);

    // At most one of the two buttons shows. An own complete request can be collected, an open one
    // of somebody else can be given to; an own open one and a complete one of somebody else have
    // neither.
    row.Collect->Owner().SetActive(isOwn && help.IsComplete);
    row.Donate->Owner().SetActive(!isOwn && !help.IsComplete);
    row.Donate->Interactable = !help.HasGiven;
    // help is a temporary of the caller and gone by the time of a tap, so the lambdas copy the
    // method pointers and the requester out of it.
    OnTap(*row.Collect, [this, collect = help.Collect] { (this->*collect)(); }, "");
    OnTap(*row.Donate, [this, donate = help.Donate, requester] { (*Meta().GuildDonations.*donate)(requester); });
    row.Info->InfoId = help.Explained;
    row.Info->DescriptionVariables = help.Explanation;
    row.Info->PivotOffset = {-25, -10};
}

// The lists are refreshed even when the collecting brings no result, so the row doesn't go on
// offering it. Sound and result panel need a fusion to show.
void GuildFeedList::CollectExperience() {
    auto fusion = Rules().GuildFuseEngine->GuildFuseRequestCollect();
    Collected();
    if (!fusion) return;                                                    // the hero has left meanwhile
    World().The<Audio>().Play("UIReward", {.Variation = "Small"});
    Meta().HeroesChanged();
    Meta().FusionClient->ShowFusionResults(*fusion);
}

// Unlike with experience, a refused claim changes nothing here: it leaves before the sound and the
// refresh, and the row stays to be tried again.
void GuildFeedList::CollectRevived() {
    if (!Rules().MazeEngine->TryClaimHeroRevive()) return;                  // the rules say why
    World().The<Audio>().Play("UIReward", {.Variation = "Small"});
    Meta().HeroesChanged();
    Collected();
}

// Each way of collecting ends here. The rules must have been called before, or the lists would be
// filled again with what was just taken.
void GuildFeedList::Collected() {
    Meta().FriendsClient->RefreshLists();
    Hub().RefreshPlayerStats();
}

Ref<Object> GuildFeedList::FindFuseRequest(const PlayerId& requester) const {
    for (auto& element : GetElements()) {
        // The pointer form of any_cast gives null for items of another type, so talk, guilds and
        // revive requests drop out here. A request that is listed but not visible counts as not
        // found.
        auto* request = std::any_cast<Shared<FuseRequest>>(&element->source);
        if (request && (*request)->RequesterId == requester && element->isVisible) return element->instance;
    }
    return {};
}

Ref<Object> GuildFeedList::FindJoinRequest(const PlayerId& requester) const {
    // Talk and news hold the same type of item as join requests, so the kind tells them apart and
    // not the type. It is compared first because this form of any_cast throws when the item is of
    // another type.
    for (auto& element : GetElements())
        if (element->itemClass == joinRequests.get() && element->isVisible &&
            std::any_cast<const Entry&>(element->source)->PlayerId == requester.StringValue())
            return element->instance;
    return {};
}

// --- guilds that would take the player ----------------------------------------------------------------------------------------------

void GuildFeedList::ShowGuild(GuildRow& row, const Shared<PublicGuildState>& guild) {
    std::string id = guild->GuildId;
    Mark(row.Root(), "GuildSuggestion", Suggestion);
    row.Name->SetText(AsPlainText(guild->Name.Get()));
    row.MemberCount->SetText(guild->MemberCount);
    RefreshGuildIcons(*row.Icons, guild->Icons);
    // An open guild shows Join, one that takes requests shows SendRequest, and no type shows both.
    row.Join->Owner().SetActive(guild->Type == GuildType::open);
    row.Join->Interactable = Rules().GuildEngine->MayAskForGuild();
    row.SendRequest->Owner().SetActive(guild->Type == GuildType::request_only);
    OnTap(*row.Join, [this, id] { Meta().GuildInfo->JoinGuild(id); });
    OnTap(*row.SendRequest, [this, id] { Meta().GuildInfo->OpenGuildSendJoinRequestScreen(id); });
    // Holds the guild itself, so the panel still gets this state if the rules have replaced it by
    // then. The other two taps need only the id.
    OnTap(*row.Touch, [this, guild] { Meta().GuildInfo->OpenGuildInfoPanel(guild); });
}

// Populate adds this row once, and only for a player without a guild. There is nothing in the item
// to show, so it goes unused.
void GuildFeedList::ShowLetter(LetterRow& row, const std::string&) {
    Mark(row.Root(), "GuildSendRequest", Letter);
    OnTap(*row.Request, [this] { Meta().GuildInfo->OpenGuildSendJoinRequestScreen(""); });
}

// --- rewards ------------------------------------------------------------------------------------------------------------------------

void GuildFeedList::ShowFriend(FriendRow& row, const FriendId& id) {
    auto* found = Rules().FriendEngine->Friends().Find(id);
    if (!found) return;                                                     // removed; the list is about to be filled anew
    auto& person = **found;
    // Here the element's Id is the friend's own id instead of a name for the kind of row, and its
    // PlayerId stays empty.
    Mark(row.Root(), id.StringValue(), Thanks);
    row.PlayerName->SetText(ShownName(person.Name, person.BetaPlayer));
    row.Rank->SetText(person.Rank);
    row.HonorAmount->SetText(person.CollectableHonor);
    LeadToPlayer(*row.Touch, id.StringValue());
    // The friend's leader may be unknown to the rules. Then the card is hidden, and it has to be
    // switched on again for the next friend who has one.
    auto* leader = Rules().HeroEngine->TryGetHero(person.HeroId);
    row.HeroCard->SetActive(leader != nullptr);
    if (leader) ShowHero(*row.HeroCard, leader->HeroDataId.StringValue());
    // Needed because a tap hides this button, and the row may be filled again afterwards.
    row.Collect->Owner().SetActive(true);
    // The button goes before the honor is collected, so a second tap finds nothing to press. It is
    // tested first, as the row may have been removed since.
    OnTap(*row.Collect, [this, id, button = Ref<Object>(row.Collect->Owner())] {
        if (button) button->SetActive(false);
        Rules().FriendEngine->CollectHonorPoints(id, "collect");
        World().The<Audio>().Play("UIReward", {.Variation = "Small"});
        Collected();
    }, "");
}

// All that one member's way through the mazes has brought.
void GuildFeedList::ShowMazeRewards(MazeRow& row, const MazeBundle& rewards) {
    auto& mazes = *Rules().MazeEngine;
    std::string rewarder = rewards.at(0)->RewarderId;
    auto info = InfoOf(rewarder);
    Mark(row.Root(), "GuildMazeReward", MazeRewards, rewarder, TimeOf(rewards[0]->CreatedAt));
    row.PlayerName->SetText(ShownName(info->Name.Get(), info->BetaPlayer));
    row.PlayerRank->SetText(info->Rank);
    LeadToPlayer(*row.PlayerInfo, rewarder);

    int32_t gems = 0, points = 0;
    OrderedMap<MazeDataId, std::string> sections;                           // their numbers, by maze
    // A reward names only its maze and section; the amounts are looked up for each and summed.
    // Section indexes start at 0 and are shown from 1: indexes 0 and 1 of one maze become "1, 2".
    for (auto& reward : rewards) {
        MazeDataId maze(reward->MazeId.Get());
        int32_t section = mazes.GetSectionIndex(maze, SectionDataId(reward->SectionId.Get()));
        auto& amounts = mazes.GetMazeRewards(maze, section);
        gems += amounts.SectionGuildGems;
        points += amounts.SectionGuildMazePoints;
        auto& numbers = sections[maze];
        numbers += Format(numbers.empty() ? "{0}" : ", {0}", section + 1);
    }
    // Gives each maze a line of its own. Sections of any maze but the current one are followed by
    // the word for previous in brackets, since their numbers alone would look like the current
    // maze's.
    std::string explanation;
    for (auto& [maze, numbers] : sections)
        explanation += Format("\n{0}{1}", numbers, maze == mazes.GetCurrentMazeId() ? "" : Format("({0})", Localized("maze.previous")));
    // The number lies inside the object that stands for its currency, so hiding the parent takes
    // away the whole entry when the sum is 0.
    for (auto [text, sum] : {std::pair(&row.Gems, gems), {&row.MazePoints, points}}) {
        (*text)->SetText(sum);
        (*text)->Owner().Parent()->SetActive(sum >= 1);
    }
    row.Info->InfoId = InfoDataId("Maze.GuildReward");
    row.Info->DescriptionVariables = {explanation};
    row.Info->PivotOffset = {-25, -10};
    // Keeps its own copy of the bundle, so claiming can't change the list it runs over. Each
    // reward is claimed by itself and a refused one doesn't stop the rest; sound and refresh come
    // once, after the last.
    OnTap(*row.Collect, [this, rewards] {
        for (auto& reward : rewards)
            Rules().MazeEngine->TryClaimMazeGuildReward(PlayerId(reward->RewarderId.Get()), MazeDataId(reward->MazeId.Get()),
                                                        SectionDataId(reward->SectionId.Get()));
        World().The<Audio>().Play("UIReward", {.Variation = "Small"});
        Collected();
    }, "");
}

}
