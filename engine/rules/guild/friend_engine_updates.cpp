/*
 * Rebuilds the friend list from what the server sends and turns its answers about invitations and
 * removals into messages and events. UpdateFriends is the centre: it empties the list, fills it
 * again in a fixed order of precedence and keeps the Friend objects that were there before. The
 * other routines hardly touch the list themselves; they go through RemoveFriend and yield or post
 * what is to be shown. Removing asks the player first and acts only in the callback of that
 * question.
 */
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

#include <utility>

namespace Qor::Engine {

// Works for events that have a FriendId member, and saves naming the event before it is yielded or
// posted.
template<class Event>
static std::shared_ptr<Event> About(const FriendId& id) {
    auto event = std::make_shared<Event>();
    event->FriendId = id;
    return event;
}

// Everybody known stays, with the hero that he lends: it may be in the party. Of several lists with one player the first counts.
Routine FriendEngine::UpdateFriends(const FriendsRefreshedAction& action) {
    // The old list is set aside whole, so that friends takes on the order of the new one.
    auto former = std::exchange(friends, {});
    // Gives null for somebody already listed, which is how the first list wins: a friend who is
    // also among the reinforcements keeps what the friend list said. Moving a known Friend out
    // leaves a null pointer in former.
    auto list = [&](const std::string& player) -> Friend* {
        FriendId id(player);
        if (friends.Contains(id)) return nullptr;
        auto* known = former.Find(id);
        return friends.Add(id, known ? std::move(*known) : std::make_unique<Friend>(id)).get();
    };
    auto listAll = [&](const std::vector<std::string>& players, FriendStatus status) {
        for (auto& id : players)
            if (auto* person = list(id)) person->Refresh(status, FirstOrDefaultPlayerInfo(id).get(), metagame);
    };
    for (auto& state : action.Friends)
        if (auto* person = list(state->PlayerId)) person->Refresh(*state, FirstOrDefaultPlayerInfo(state->PlayerId).get(), metagame);
    listAll(action.ReceivedInvites, FriendStatus::Inviter);
    listAll(action.SentRequests, FriendStatus::Invited);
    listAll(action.Reinforcements, FriendStatus::Reinforcement);
    // Whoever still has a pointer in former was in none of the lists. The ids are collected first
    // because listAll moves those pointers out of former, and such players stay in friends as
    // Removed.
    std::vector<std::string> gone;
    for (auto& [id, person] : former)
        if (person) gone.push_back(id.StringValue());
    listAll(gone, FriendStatus::Removed);

    // Has to follow the listing, since friends was empty until then.
    for (auto& id : honorCollectedFriends)                                  // the list was made before the server heard of it
        if (auto* person = friends.Find(id)) (*person)->Collect();
    UpdateCachedFriendIds();
    co_yield std::make_shared<FriendListUpdatedEvent>();
}

// --- answers to the player's requests ---

Routine FriendEngine::HandleFriendsInviteResult(const FriendsInviteResultAction& action) {
    using enum Pb::Messages::S2C_FriendsInviteResult::ResultCode;
    auto name = GetFriendName(action.FriendId);
    auto result = Pb::Messages::S2C_FriendsInviteResult::ResultCode(action.Result);
    // Only a success moves the achievement on, and the co_return keeps it from running into the
    // error below.
    if (result == Success) {
        metagame.AchievementEngine->ProgressAllValid("InviteFriend", 1, TrackingSource::friends, "invite_friend");
        auto success = Info("Friends.Invite.Success", {name});
        co_yield success;
        co_return;
    }
    // The reason completes a localization key, so OutOfSync asks for
    // "friends_invite_error_out_of_sync"; a code not named here ends as "generic".
    std::string_view reason = result == OutOfSync ? "out_of_sync"
                              : result == NotReinforcement ? "not_reinforcement"
                              : result == AlreadyFriend ? "already_friend"
                                                        : "generic";
    auto error = Info("Friends.Invite.Error", {Format(GetLocalization(Format("friends_invite_error_{0}", reason)), name)});
    co_yield error;
}

// The message is yielded before anything is removed. The action is a reference and is read again
// after that yield, so it must live until the routine has ended.
Routine FriendEngine::HandleFriendsAcceptError(const FriendsAcceptErrorAction& action) {
    auto error = Info("Friends.Accept.Error", {Format(GetLocalization(action.LocalizationKey), GetFriendName(action.FriendId))});
    co_yield error;
    if (action.Remove) {
        RemoveFriend(action.FriendId);
        co_yield About<FriendInviteDeniedEvent>(action.FriendId);
    } else
        co_yield std::make_shared<FriendListUpdatedEvent>();
}

// A removal that failed changes nothing here and shows nothing; the co_return is what makes this a
// routine.
Routine FriendEngine::HandleFriendsRemoveError(const FriendsRemoveErrorAction&) { co_return; }

// --- removing, once the player has confirmed it ---

Routine FriendEngine::HandleRemoveFriend(const RemoveFriendAction& action) {
    // Without a friend of that id both flags stay false, and the plain question about removing is
    // asked.
    auto* person = metagame.PartyEngine->GetFriend(action.FriendId);
    bool denies = person && person->Status == FriendStatus::Inviter, cancels = person && person->Status == FriendStatus::Invited;
    auto question = Info(denies ? "Friends.Deny" : cancels ? "Friends.CancelInvite" : "Friends.Remove", {GetFriendName(action.FriendId)});
    // Runs only when the question is answered, after this routine has ended, so id and denies are
    // copied. The event thus fits the question that was asked, even if the status has changed
    // meanwhile.
    question->Calls.push_back([this, denies, id = action.FriendId] {
        RemoveFriend(id);
        if (denies) Post(About<FriendInviteDeniedEvent>(id));
        else Post(About<FriendRemovedEvent>(id));
    });
    // The first call removes, this second one leaves everything as it was.
    question->Calls.push_back([this] { Post(std::make_shared<FriendInviteDeclineCanceledEvent>()); });
    Post(question);
    co_return;
}

}
