#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <memory>
#include <string>
#include <vector>

namespace Qor::Engine {

// Somebody whose hero the player may borrow: a friend, a guild member, an invitation, or a dummy when there is nobody.
class Friend {
public:
    static constexpr int32_t HonorFromAccept = 10;

    explicit Friend(const FriendId& id) : Id(id) {}
    Friend(const FriendId& id, const HeroDataId& kind, Metagame& metagame); // a dummy with a hero of this kind

    FriendId Id;
    Engine::HeroId HeroId;                                                  // its leader in the hero table; empty until there is one
    int64_t CooldownUntil = 0;                                              // before then its hero can't be borrowed again
    int32_t CollectableHonor = 0;
    FriendStatus Status = FriendStatus::Invited;
    std::string Name;
    int32_t Rank = 0;
    int64_t LastActive = 0;
    bool BetaPlayer = false;

    void Refresh(const Pb::Game::FriendState& state, const Pb::Game::PublicPlayerInfo* info, Metagame& metagame);
    void Refresh(FriendStatus status, const Pb::Game::PublicPlayerInfo* info, Metagame& metagame);
    void Use(int64_t cooldown) { CooldownUntil = cooldown; }
    void Invite() { Status = FriendStatus::Invited; }
    void Accept() { Status = FriendStatus::Friend; }
    void Remove() { Status = FriendStatus::Removed; }
    int32_t Collect();                                                      // the honor that was there
    std::string ToString() const;
private:
    void InitializeInfo(const Pb::Game::PublicPlayerInfo* info, Metagame& metagame);
    void BecomeUnknown(const HeroDataId& kind, Metagame& metagame);
    void CreateHero(const Pb::Game::PvPHero& hero, Metagame& metagame);
};

struct GuildFuseDonatedHero {
    Engine::HeroDataId HeroDataId;
    int32_t HeroLevel = 0;
};

// A guild member's request for heroes to feed to one of his.
class FuseRequest {
public:
    FuseRequest(const Pb::Game::GuildFuseRequest& request, const PlayerId& self);

    PlayerId RequesterId;
    int64_t CreatedAt = 0;
    Engine::HeroId HeroId;                                                  // known for the player's own request alone
    Engine::HeroDataId HeroDataId;
    int32_t HeroLevel = 0;
    int32_t RequiredExperience = 0, DonatedExperience = 0;
    std::vector<PlayerId> DonatorIds;                                       // one for each donation
    std::vector<GuildFuseDonatedHero> DonatedHeroes;

    void Update(const Pb::Game::GuildFuseRequest& request);
    bool IsComplete(const QorConfig& conf, const IClock& clock) const;
};

}
