#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>
#include <unordered_map>

namespace Qor::Engine {

// Friends, invitations, followed players, and dummies that lend a hero to whoever has no friends yet.
class FriendEngine : public RuleEngine {
public:
    explicit FriendEngine(Engine::Metagame& metagame);
    ~FriendEngine();
    OrderedMap<FriendId, std::unique_ptr<Friend>>& Friends() { return friends; }       // removed ones too
    OrderedMap<FriendId, std::unique_ptr<Friend>>& DummyFriends() { return dummyFriends; }
    std::vector<FriendId> FriendIds() const;                                // and who invites or is invited
    std::vector<FriendId> ReinforcementIds() const;
    std::vector<FriendId> SortedReinforcementIds() const;
    // Lenders by what their heroes are worth to the player: free ones, friends, elements, stars, levels.
    std::vector<FriendId> BestFirst(std::vector<const Friend*> lenders, const std::function<bool(const Friend&)>& isAvailable) const;
    int32_t GetMaxFriends() const;
    int32_t GetFriendCount() const { return int32_t(acceptedFriendIds.size()); }
    bool CanInviteFriends() const { return GetFriendCount() < GetMaxFriends(); }
    bool IsFriend(const PlayerId& player) const;                            // or an invitation either way
    std::string GetFriendName(const FriendId& id) const;
    bool GetFriendAvailability(const FriendId& id) const;
    int64_t GetFriendCoolDownSeconds(const FriendId& id) const;
    int64_t GetLastActiveSeconds(const FriendId& id) const;

    void InviteFriend(const FriendId& id);
    void AcceptFriend(const FriendId& id);
    void RemoveFriend(const FriendId& id);
    void CollectHonorPoints(const FriendId& id, const std::string& action);
    void RequestFriendInfos();
    void ForgetCollectedHonor();                                            // once the server must have heard of it
    void GenerateDummyFriends();

    // --- other players (friend_engine_players.cpp) ---
    bool CanFollowPlayer(const PlayerId& player) const;
    bool TryFollowPlayer(const PlayerId& player);
    bool TryUnfollowPlayer(const PlayerId& player);
    std::shared_ptr<Pb::Game::PublicPlayerInfo> TryGetPlayerInfo(const std::string& player);   // the player's own is made anew
    std::shared_ptr<Pb::Game::PublicPlayerInfo> FirstOrDefaultPlayerInfo(const std::string& player) const;     // null when not known
    void FetchPlayerInfo(const std::string& player);
    int32_t ClampedDonationCount(const Pb::Game::PublicPlayerInfo& player) const;      // of this week
    Routine UpdatePlayerInfos(const PlayerInfoUpdateAction& action);
    Routine FollowPlayerRoutine(const FollowPlayerAction& action);

    // --- what the server tells of friends (friend_engine_updates.cpp) ---
    Routine UpdateFriends(const FriendsRefreshedAction& action);
    Routine HandleFriendsInviteResult(const FriendsInviteResultAction& action);
    Routine HandleFriendsAcceptError(const FriendsAcceptErrorAction& action);
    Routine HandleFriendsRemoveError(const FriendsRemoveErrorAction& action);
    Routine HandleRemoveFriend(const RemoveFriendAction& action);
private:
    Friend& At(const FriendId& id) const;                                   // throws for an id that nobody has
    void CollectHonor(Friend& person, const std::string& action);
    void UpdateCachedFriendIds();
    const Hero& PublicLeader();

    OrderedMap<FriendId, std::unique_ptr<Friend>> friends, dummyFriends;
    std::vector<FriendId> acceptedFriendIds, pendingFriendIds, reinforcementFriendIds;                 // as of the last list
    std::unordered_map<std::string, std::shared_ptr<Pb::Game::PublicPlayerInfo>> playerInfos;
    std::vector<FriendId> honorCollectedFriends;                            // whose honor a list of the server may still hold
    int64_t honorCollectedFriendsValidUntil = 0;
    HeroId substituteLeader;                                                // shown to others while the player's party has none
};

}
