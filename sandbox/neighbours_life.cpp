/*
 * Lets the player's neighbours act while he is there. LiveOn runs one round: a raid, the reply to
 * a letter and, once there is a guild, a meeting, a gift, a plea for help and a word in the feed.
 * The steps defined here return nothing when it is too soon or there is nothing to do. They share
 * Guild, FuseRequests, Feed and Spoken, so what one step changes is seen by the next, and what
 * they return is meant for the client.
 */
#include "sandbox/neighbours.h"

#include <algorithm>
#include <iterator>
#include <utility>

// What the others do while the player is there. Each time it is at most one thing of each kind.
namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

Answers Neighbours::LiveOn(const PlayerState& player) {
    if (!IsPlaying) return {};
    auto news = Raid(player);
    auto add = [&](Answers more) { std::ranges::move(more, std::back_inserter(news)); };
    add(ReadLetter(player));
    // ReadLetter comes before this check because it may bring the player into a guild, and the
    // rest can then run in the same round. The steps below use Guild without asking, so none of
    // them may move above it.
    if (!Guild) return news;
    add(Meet(player));
    add(HelpPlayer(player));
    add(AskForHelp(player));
    add(SpeakUp(player));
    return news;
}

// Needs a Guild. Members whom Find doesn't know are left out like the player himself, so the list
// may be empty; who takes a remainder by its size must check that first.
std::vector<const PvPPlayerInfo*> Neighbours::OtherMembers(const PlayerState& player) const {
    std::vector<const Person*> others;
    for (auto& member : Guild->Members)
        if (auto* person = Find(member->PlayerId.Get()); person && person->PlayerId != player.Id) others.push_back(person);
    return others;
}

// A guild takes whoever has written to it.
Answers Neighbours::ReadLetter(const PlayerState& player) {
    if (LetterTo.Get().empty() || Now() < LetterSent + 10 * Second) return {};
    // The letter is taken out before anything else is checked, so it is dealt with once, also when
    // no such guild is found or the player has one by now.
    auto guild = FindGuild(std::exchange(LetterTo, {}).Get());
    if (Guild || !guild) return {};
    EnterGuild(guild, player);
    return First(Say(S2C_GuildJoinResponse{.GuildId = guild->Id, .GuildState = guild}), GuildBoard(player));
}

// One member after the other gives a third of what the player's hero needs.
Answers Neighbours::HelpPlayer(const PlayerState& player) {
    for (auto& request : FuseRequests) {
        if (request->RequesterId != player.Id || request->DonatedExperience >= request->RequiredExperience) continue;
        auto others = OtherMembers(player);
        if (others.empty()) return {};
        // The gifts so far pick the helper: with two others, the first three gifts come from 0, 1
        // and 0.
        auto& helper = *others[request->Donations.size() % others.size()];
        // The 1 makes up for what the division drops: of 2000 each gives 667, and three make 2001.
        // Without it they would make 1998, and a fourth gift would be needed.
        auto donation = std::make_shared<GuildFuseDonation>(
            GuildFuseDonation{.DonatorId = helper.PlayerId, .DonatedExperience = request->RequiredExperience / 3 + 1});
        auto& given = *helper.Heroes.back();
        donation->DonatedHeroes.push_back(
            std::make_shared<GuildFuseDonatedHero>(GuildFuseDonatedHero{.HeroDataId = given.DataId, .HeroLevel = given.Level}));
        request->Donations.push_back(donation);
        request->DonatedExperience += donation->DonatedExperience;
        return Say(S2C_GuildFuseRequestUpdate{.GuildId = Guild->Id, .Request = request});
    }
    return {};
}

// Somebody always needs something, a while after the last one has.
Answers Neighbours::AskForHelp(const PlayerState& player) {
    // Stays 0 when none of the others has a request, so one is made at once. The player's own
    // requests don't count.
    int64_t last = 0;
    auto others = OtherMembers(player);
    for (auto& request : FuseRequests)
        if (std::ranges::count(others, request->RequesterId, &Person::PlayerId))
            last = std::max(last, request->CreatedAt->MillisecondsSinceEpoch);
    if (others.empty() || Now() < last + 65 * Minute) return {};
    auto& who = *others[size_t(Spoken) % others.size()];
    std::erase_if(FuseRequests, [&](auto& request) { return request->RequesterId == who.PlayerId; });
    FuseRequests.push_back(std::make_shared<GuildFuseRequest>(GuildFuseRequest{.RequesterId = who.PlayerId,
                                                                                .CreatedAt = At(Now()),
                                                                                .HeroId = "wanted",
                                                                                .HeroDataId = who.Heroes.at(0)->DataId,
                                                                                .HeroLevel = who.Heroes[0]->Level,
                                                                                .RequiredExperience = 2000}));
    return Say(S2C_GuildFuseRequestUpdate{.GuildId = Guild->Id, .Request = FuseRequests.back()});
}

// Who writes gets an answer soon; else somebody speaks after a while, or would like to join a guild that the player leads.
Answers Neighbours::SpeakUp(const PlayerState& player) {
    auto* last = Feed.empty() ? nullptr : Feed.back().get();
    auto others = OtherMembers(player);
    bool isAsked = last && last->EntryType == GuildFeedEntryType::chat && last->PlayerId == player.Id && !others.empty();
    // An empty feed waits for nothing. Else this is only the shorter wait: ordinary chat must also
    // pass the longer silence in fits.
    if (last && Now() < last->Timestamp + (isAsked ? 6 * Second : 2 * Minute)) return {};
    bool leads = std::ranges::count(Guild->Leaders, player.Id.Get()) > 0;
    auto fits = [&](const GuildFeedEntry& entry) {
        auto isAuthor = [&](auto& known) { return known->PlayerId == entry.PlayerId; };
        bool isMember = std::ranges::any_of(others, isAuthor);
        auto isFresh = [&](auto& known) { return known->Message == entry.Message && Now() < known->Timestamp + 3 * Day; };
        int64_t silence = last && last->PlayerId == entry.PlayerId.Get() ? 60 * Minute : 10 * Minute;      // nobody talks to himself
        bool isQuiet = !last || Now() >= last->Timestamp + silence;
        if (entry.EntryType == GuildFeedEntryType::chat) return isMember && (isAsked || (isQuiet && std::ranges::none_of(Feed, isFresh)));
        auto* guest = Find(entry.PlayerId.Get());
        bool mayAsk = Guild->Type != GuildType::closed && guest && guest->Rank >= Guild->RankRequirement;
        return !isAsked && leads && mayAsk && !isMember && entry.PlayerId != player.Id && std::ranges::none_of(Feed, isAuthor);
    };
    auto story = Find<S2C_GuildFeedUpdate>().NewEntries;
    for (size_t i = 0; i < story.size(); i++) {
        // Goes round the story once, from where Spoken points. With 5 entries and Spoken at 7 it
        // starts at 2; if 2 and 3 don't fit, 4 is used with i = 2, and Spoken becomes 10, so the
        // next search starts at 0. If nothing fits, Spoken stays.
        auto& entry = story[(size_t(Spoken) + i) % story.size()];
        if (!fits(*entry)) continue;
        Spoken += int32_t(i) + 1;
        entry->Timestamp = Now();
        Add(Feed, entry);
        S2C_GetPlayerInfo seen;
        if (auto* author = Find(entry->PlayerId.Get())) seen.Players.push_back(InfoOf(*author));
        for (auto& info : seen.Players) info->LastActive = Now();
        return Say(S2C_GuildFeedUpdate{.GuildId = Guild->Id, .NewEntries = {entry}}, seen);
    }
    return {};
}

}
