/*
 * Manages the hero lent to the player's party: who lends him, how he comes and goes, and whether
 * his lender is invited as a friend after a win. Only the hero's id is kept, in PartyFriendHero,
 * so the lender is looked up anew when he is needed. The routines yield their events and
 * notifications in order, and a notification carries the answers as calls that run later.
 */
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- who lends a hero: friends, then dummies, then guild members ---

FriendId PartyEngine::FindFriendWithHero(const HeroId& hero) const {
    // The first match wins, so a hero offered both by a friend and by a guild member counts as the
    // friend's. ReinforcementLeads depends on that, as it goes by the lender's status.
    for (auto* lenders : {&metagame.FriendEngine->Friends(), &metagame.FriendEngine->DummyFriends(), &metagame.GuildEngine->GuildReinforcements()})
        for (auto& [id, lender] : *lenders)
            if (lender->HeroId == hero) return id;
    return FriendId();
}

Friend* PartyEngine::GetFriend(const FriendId& id) const {
    if (id.IsEmpty()) return nullptr;
    // Has to search the same lists as FindFriendWithHero, or an id found there could give null
    // here.
    for (auto* lenders : {&metagame.FriendEngine->Friends(), &metagame.FriendEngine->DummyFriends(), &metagame.GuildEngine->GuildReinforcements()})
        if (auto* lender = lenders->Find(id)) return lender->get();
    return nullptr;
}

static std::shared_ptr<RemoveFromPartyEvent> RemovedReinforcement(const HeroId& hero, int32_t slot) {
    auto removed = std::make_shared<RemoveFromPartyEvent>();
    removed->HeroId = hero;
    removed->Index = slot;
    removed->Success = true;
    removed->Reason = "Removed reinforcement";
    removed->ReasonId = "Success";
    return removed;
}

// --- borrowing and giving back; the slot stands right after the party's own ---

Routine PartyEngine::AddReinforcementRoutine(const AddReinforcementAction& action) {
    auto added = std::make_shared<AddToPartyEvent>();
    added->HeroId = action.HeroId;
    added->Index = -1;
    // A refusal leaves the present lent hero in place, and its event keeps the index -1.
    if (action.HeroId.IsEmpty()) added->Reason = "Couldn't find the hero with Id " + action.HeroId.StringValue() + ", unable to add to party!";
    else if (player.HeroCollection().HasHero(action.HeroId)) added->Reason = Format("Tried to add a collected hero {0} as a reinforcement!", action.HeroId);
    else {
        added->Success = true;
        // With four regular slots, numbered 0 to 3, the lent hero gets 4.
        added->Index = MaxPartyHeroCount();
        // The new hero is in place before the old one's removal is reported, so a handler of that
        // event already finds the new one. The removal goes out before the addition because both
        // name the same slot.
        auto previous = std::exchange(PartyFriendHero, action.HeroId);
        if (!previous.IsEmpty()) co_yield RemovedReinforcement(previous, MaxPartyHeroCount());
        added->Reason = "Successfully added friend hero to party";
        RefreshLeaderSkills();
        SaveParties();
    }
    co_yield added;
}

Routine PartyEngine::RemoveReinforcementRoutine(const RemoveReinforcementAction&) {
    auto previous = std::exchange(PartyFriendHero, HeroId());
    RefreshLeaderSkills();
    co_yield RemovedReinforcement(previous, MaxPartyHeroCount());
}

// --- a stranger who helped may become a friend ---

static std::string LastOnline(const ILocalization& texts, const Friend& lender, int64_t now) {
    constexpr int64_t FiveYears = 157'680'000;
    // The times are in milliseconds: a difference of 7,200,000 gives 7,200 seconds. A lender last
    // active ahead of this clock counts as active just now.
    int64_t seconds = std::max<int64_t>(now - lender.LastActive, 0) / 1000;
    std::string text = texts.GetLocalization("friends.lastonline") + ": ";
    if (seconds > FiveYears) return text + "Unknown";
    // The cast can't overflow, because anything above 157,680,000 seconds has returned already.
    return Str::AppendFormatToTime(text, texts, int32_t(seconds), true, false, Str::TimeFormat::Short);
}

Routine PartyEngine::InviteReinforcementRoutine(bool wonDungeon) {
    EngineLog.Debug("InviteReinforcementRoutine {0} won: {1}", PartyFriendHero, wonDungeon);
    if (PartyFriendHero.IsEmpty() || !wonDungeon) co_return;
    auto* lender = GetFriend(FindFriendWithHero(PartyFriendHero));
    if (!lender || (lender->Status != FriendStatus::Reinforcement && lender->Status != FriendStatus::Removed)) {
        // A missing lender has no status to read, so Dummy is logged in its place.
        EngineLog.Debug("InviteRoutine, friend null: {0}, Status: {1}", !lender, lender ? lender->Status : FriendStatus::Dummy);
        co_return;
    }
    // Stands before the check for room among the friends, so a declined lender doesn't bring up
    // the notice about a full list either.
    if (declined.contains(lender->Id)) co_return;
    if (metagame.FriendEngine->CanInviteFriends()) {
        EngineLog.Debug("Friends not full, showing invite notification");
        auto invitation = Info("Friends.Invite");
        auto name = AsPlainText(lender->Name);
        invitation->HeroId = lender->HeroId;
        invitation->AdditionalDescriptions.emplace_back("PlayerName", lender->BetaPlayer ? Format("<color=yellow>{0}</color>", name) : name);
        invitation->AdditionalDescriptions.emplace_back("Rank", Format("{0}", lender->Rank));
        invitation->AdditionalDescriptions.emplace_back("LastOnline", LastOnline(metagame, *lender, clock.Time()));
        // The first call accepts, the second declines. Both capture the id and not the lender, as
        // the friend lists may have changed by the time the player answers.
        invitation->Calls.push_back([this, id = lender->Id] {
            metagame.FriendEngine->InviteFriend(id);
            Post(std::make_shared<FriendInviteSentEvent>());
        });
        invitation->Calls.push_back([this, id = lender->Id] {
            declined.insert(id);
            Post(std::make_shared<FriendInviteSentEvent>());
        });
        co_yield invitation;
    } else if (!player.SeenFriendsFullNotify()) {
        EngineLog.Debug("Friend full, showing notification");
        auto notice = Info("Friends.Full");
        notice->AllowCancel = false;
        // Answering sets the flag that this branch tests, so the notice doesn't come again while
        // the flag is set.
        notice->Calls.push_back([this] {
            SetNotifyFriendsFullSeen(true);
            Post(std::make_shared<FriendInviteSentEvent>());
        });
        co_yield notice;
    }
}

void PartyEngine::SetNotifyFriendsFullSeen(bool seen) {
    auto before = player.StateBefore();
    player.SetNotifyFriendsFullSeen(seen);
    Pb::Messages::C2S_SetNotifyFriendsFullSeen request;
    request.Seen = seen;
    SendChange(std::move(before), std::move(request));
}

}
