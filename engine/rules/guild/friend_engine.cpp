/*
 * Keeps the list of friends, ranks those who can lend a hero, and handles invitations and the
 * honor that friends leave. The status of each person is the source, and three cached id lists are
 * derived from it, so a change of status has to be followed by UpdateCachedFriendIds. Changes to
 * the player's state, such as honor, go out through SendChange with a snapshot taken before; pure
 * friend requests go straight to the dispatcher.
 */
#include "engine/rules/guild/friend_engine.h"

#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

#include <tuple>

namespace Qor::Engine {

FriendEngine::FriendEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

FriendEngine::~FriendEngine() = default;

// --- who there is ---

Friend& FriendEngine::At(const FriendId& id) const {
    // For callers that cannot do without the person. Those that can, such as GetFriendName and
    // IsFriend, ask the party engine themselves and handle null.
    if (auto* person = metagame.PartyEngine->GetFriend(id)) return *person;
    throw std::out_of_range(Format("Nobody known has the id '{0}'.", id));
}

std::string FriendEngine::GetFriendName(const FriendId& id) const {
    auto* person = metagame.PartyEngine->GetFriend(id);
    return person ? AsPlainText(person->Name) : "Unknown";
}

void FriendEngine::UpdateCachedFriendIds() {
    acceptedFriendIds.clear();
    pendingFriendIds.clear();
    reinforcementFriendIds.clear();
    for (auto& [id, person] : friends) {
        // The lists overlap: a Friend is both accepted and a lender, a Reinforcement is just a
        // lender, and Invited or Inviter is pending either way.
        auto status = person->Status;
        if (status == FriendStatus::Friend) acceptedFriendIds.push_back(id);
        if (status == FriendStatus::Invited || status == FriendStatus::Inviter) pendingFriendIds.push_back(id);
        if (status == FriendStatus::Reinforcement || status == FriendStatus::Friend) reinforcementFriendIds.push_back(id);
    }
}

std::vector<FriendId> FriendEngine::FriendIds() const {
    auto ids = acceptedFriendIds;
    ids.insert(ids.end(), pendingFriendIds.begin(), pendingFriendIds.end());
    return ids;
}

std::vector<FriendId> FriendEngine::ReinforcementIds() const {
    auto ids = reinforcementFriendIds;
    // Dummies step in when there is no real lender at all; a single one keeps them out.
    if (ids.empty())
        for (auto& [id, dummy] : dummyFriends) ids.push_back(id);
    return ids;
}

std::vector<FriendId> FriendEngine::BestFirst(std::vector<const Friend*> lenders,
                                              const std::function<bool(const Friend&)>& isAvailable) const {
    // Tuples compare from left to right and the greatest comes first: available before cooling
    // down, then friends before others, then element, stars and level. So an available stranger
    // with 3 stars comes before a friend with 5 stars who is cooling down. Equal lenders keep
    // their order, as the sort is stable.
    std::ranges::stable_sort(lenders, std::ranges::greater(), [&](const Friend* lender) {
        auto& hero = metagame.HeroEngine->GetHero(lender->HeroId);
        auto& kind = hero.HeroData();
        return std::tuple(isAvailable(*lender), lender->Status == FriendStatus::Friend, int32_t(kind.Elements), kind.Stars, hero.Level);
    });
    std::vector<FriendId> ids;
    for (auto* lender : lenders) ids.push_back(lender->Id);
    return ids;
}

std::vector<FriendId> FriendEngine::SortedReinforcementIds() const {
    std::vector<const Friend*> lenders;
    for (auto& id : ReinforcementIds()) lenders.push_back(&At(id));
    return BestFirst(std::move(lenders), [&](const Friend& lender) { return clock.Time() >= lender.CooldownUntil; });
}

int32_t FriendEngine::GetMaxFriends() const { return player.CurrentPlayerProgressionData().MaxFriendCount; }

bool FriendEngine::IsFriend(const PlayerId& player) const {
    auto* person = metagame.PartyEngine->GetFriend(FriendId(player.StringValue()));
    // Relies on the order of FriendStatus: every value up to Friend counts, so a new or moved
    // value changes the answer.
    return person && person->Status <= FriendStatus::Friend;
}

bool FriendEngine::GetFriendAvailability(const FriendId& id) const { return clock.Time() >= At(id).CooldownUntil; }
int64_t FriendEngine::GetFriendCoolDownSeconds(const FriendId& id) const {
    // Milliseconds are cut to whole seconds: 1500 left gives 1, and 999 gives 0 although
    // GetFriendAvailability still says no.
    return std::max<int64_t>(At(id).CooldownUntil - clock.Time(), 0) / 1000;
}
int64_t FriendEngine::GetLastActiveSeconds(const FriendId& id) const {
    // A last activity ahead of the local clock gives 0 and not a negative time.
    return std::max<int64_t>(clock.Time() - At(id).LastActive, 0) / 1000;
}

// Nobody has to fight without help, even before he has friends.
void FriendEngine::GenerateDummyFriends() {
    // Emptied first, so that the numbering starts again: three heroes give dummy0, dummy1 and
    // dummy2. Pointers to earlier dummies are invalid from here on.
    dummyFriends.Clear();
    for (auto& kind : conf.globals->DummyReinforcementHeroIds) {
        FriendId id(Format("dummy{0}", dummyFriends.Size()));
        dummyFriends.Add(id, std::make_unique<Friend>(id, kind, metagame));
    }
}

// --- inviting and accepting ---

void FriendEngine::InviteFriend(const FriendId& id) {
    callbacks.TrackFriendInvited();
    callbacks.Metrics().TrackSocialPlayer("send_invite", id.StringValue());
    // Somebody already in the map just changes his status; a stranger is added and filled from
    // whatever info there is about him.
    if (auto* known = friends.Find(id)) (*known)->Invite();
    else
        friends.Add(id, std::make_unique<Friend>(id))
            ->Refresh(FriendStatus::Invited, FirstOrDefaultPlayerInfo(id.StringValue()).get(), metagame);
    UpdateCachedFriendIds();
    dispatcher.Send(Pb::Messages::C2S_FriendsInvite{.FriendId = id.StringValue()});
    Post(std::make_shared<FriendListUpdatedEvent>());
}

void FriendEngine::AcceptFriend(const FriendId& id) {
    // Checked before anything is changed or tracked, so a refusal leaves no trace.
    if (!CanInviteFriends()) return Refuse("Friends.Invited.FullSelf");
    auto& person = At(id);
    auto before = player.StateBefore();
    person.Accept();
    std::erase(pendingFriendIds, id);                                       // he counts as a friend when the server's next list has him
    // Uses the inner helper and not CollectHonorPoints, which would take a snapshot and send a
    // message of its own.
    CollectHonor(person, "accept_request");
    callbacks.Metrics().TrackSocialPlayer("accept_invite", id.StringValue());
    SendChange(std::move(before), Pb::Messages::C2S_FriendsAccept{.FriendId = id.StringValue()});
    Post(std::make_shared<AcceptFriendEvent>());
}

void FriendEngine::RemoveFriend(const FriendId& id) {
    callbacks.Metrics().TrackSocialPlayer("remove_friend", id.StringValue());
    // An unknown id removes nobody, but the server is still asked. The status must change before
    // the cached lists are rebuilt from it.
    if (auto* person = metagame.PartyEngine->GetFriend(id)) person->Remove();
    UpdateCachedFriendIds();
    dispatcher.Send(Pb::Messages::C2S_FriendsRemove{.FriendId = id.StringValue()});
}

void FriendEngine::RequestFriendInfos() { dispatcher.Send(Pb::Messages::C2S_FriendsRefresh()); }

// --- honor that friends have left for the player ---

void FriendEngine::CollectHonor(Friend& person, const std::string& action) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::collect_honor);
    player.GiveHonor(person.Collect(), {TrackingSource::friends, action});
    honorCollectedFriends.push_back(person.Id);
    // Each collection extends the time for the whole list: after collecting at 10000 and 13000,
    // both friends are remembered until 18000.
    honorCollectedFriendsValidUntil = clock.Time() + 5000;
}

void FriendEngine::CollectHonorPoints(const FriendId& id, const std::string& action) {
    // Taken here because CollectHonor changes the player's honor without a snapshot of its own.
    auto before = player.StateBefore();
    CollectHonor(At(id), action);
    SendChange(std::move(before), Pb::Messages::C2S_FriendsCollectHonor{.FriendIds = {id.StringValue()}});
}

void FriendEngine::ForgetCollectedHonor() {
    if (clock.Time() >= honorCollectedFriendsValidUntil) honorCollectedFriends.clear();
}

}
