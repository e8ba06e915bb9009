/*
 * Declares the keeper of everybody the player deals with: friends, dummies and the public infos of
 * other players. The maps own the people, while the lists beside them hold plain ids that have to
 * be kept in step with the maps. Methods act on the player's wish, and the routines take in what
 * arrives as actions.
 */
#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Friends, invitations, followed players, and dummies that lend a hero to whoever has no friends yet.
class FriendEngine : public RuleEngine {
public:
    explicit FriendEngine(Engine::Metagame& metagame);
    // Defined in the source file, where Friend is a complete type, as the unique_ptr members need
    // to destroy it.
    ~FriendEngine();
    // Gives out the map itself, not a copy: changes made through it do not reach the cached id
    // lists by themselves.
    OrderedMap<FriendId, std::unique_ptr<Friend>>& Friends() { return friends; }
    OrderedMap<FriendId, std::unique_ptr<Friend>>& DummyFriends() { return dummyFriends; }
    std::vector<FriendId> FriendIds() const;
    std::vector<FriendId> ReinforcementIds() const;
    std::vector<FriendId> SortedReinforcementIds() const;
    int32_t GetMaxFriends() const;
    int32_t GetFriendCount() const;
    bool CanInviteFriends() const;
    bool IsFriend(const PlayerId& player) const;
    bool GetFriendAvailability(const FriendId& id) const;
    int64_t GetFriendCoolDownSeconds(const FriendId& id) const;
    void InviteFriend(const FriendId& id);
    void AcceptFriend(const FriendId& id);
    void RemoveFriend(const FriendId& id);
    void CollectHonorPoints(const FriendId& id, const std::string& action);
    void RequestFriendInfos();
    void ForgetCollectedHonor();                                            // once the server must have heard of it
    void GenerateDummyFriends();

    bool CanFollowPlayer(const PlayerId& player) const;
    bool TryFollowPlayer(const PlayerId& player);
    bool TryUnfollowPlayer(const PlayerId& player);

    std::shared_ptr<Pb::Game::PublicPlayerInfo> TryGetPlayerInfo(const std::string& player);   // asks the server when it is not known
    int32_t ClampedDonationCount(const Pb::Game::PublicPlayerInfo& player) const;
    Routine UpdatePlayerInfos(const PlayerInfoUpdateAction& action);

    // The routines hold their action by reference, so it must outlive them.
    Routine UpdateFriends(const FriendsRefreshedAction& action);
    Routine HandleFriendsInviteResult(const FriendsInviteResultAction& action);
    Routine HandleFriendsAcceptError(const FriendsAcceptErrorAction& action);
    Routine HandleFriendsRemoveError(const FriendsRemoveErrorAction& action);
    Routine HandleRemoveFriend(const RemoveFriendAction& action);
    Routine FollowPlayerRoutine(const FollowPlayerAction& action);
private:
    // Dummies have a map of their own, so that a walk through the friends does not meet them.
    OrderedMap<FriendId, std::unique_ptr<Friend>> friends, dummyFriends;
    std::vector<FriendId> acceptedFriendIds, pendingFriendIds, reinforcementFriendIds;
    OrderedMap<std::string, std::shared_ptr<Pb::Game::PublicPlayerInfo>> playerInfos;
    std::vector<FriendId> honorCollectedFriends;                            // whose honor a list of the server may still hold
    // One time for the whole list, not one for each friend.
    int64_t honorCollectedFriendsValidUntil = 0;
};

}
