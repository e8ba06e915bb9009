#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/rules/heroes/fusion_engine.h"

namespace Qor::Engine {

// Members ask the guild for heroes to feed to one of theirs; donors get gold and guild points. Each member has one request at most.
class GuildFuseEngine : public RuleEngine {
public:
    explicit GuildFuseEngine(Engine::Metagame& metagame);
    ~GuildFuseEngine();
    const std::vector<std::shared_ptr<FuseRequest>>& GuildFuseRequests() const { return requests; }
    std::shared_ptr<FuseRequest> FindFuseRequest(const PlayerId& requester) const;  // null when there is none
    HeroId GuildFuseRequestHeroId() const;                                  // of the player's own request, or the empty id
    bool HasActiveFuseRequest() const;                                      // also one that waits to be collected
    int64_t MilliSecondsUntilNextGuildFuseRequest() const;
    void ForgetFuseRequests() { requests.clear(); }

    void GuildFuseRequestPost(const HeroId& hero);
    // False when nothing was done, or when the player must confirm that he gives far more than is needed.
    bool GuildFuseRequestDonate(const PlayerId& requester, const std::vector<HeroId>& heroes, bool force = false);
    std::optional<HeroFuseData> GuildFuseRequestCollect();

    // --- what a donation brings ---
    int32_t GuildFuseRequestDonatedExp(const PlayerId& requester, const std::vector<HeroId>& heroes) const;
    int32_t GuildFuseRequestDonationSellPrice(const std::vector<HeroId>& heroes) const;
    int32_t GuildFuseRequestDonationGuildPoints(const PlayerId& requester, const std::vector<HeroId>& heroes) const;
    int32_t GetHeroBaseGuildPoints(int32_t stars) const;
    bool IsLargeDonation(const PlayerId& requester, const std::vector<HeroId>& heroes) const;          // far more than is needed

    // --- the donations counted for the guild's lists begin anew every Monday ---
    void ResetGuildDonationCounts();
    int64_t MilliSecondsUntilGuildDonationsCountReset();

    Routine GuildFuseRequestsInitialized(const GuildFuseRequestsInitAction& action);
    Routine GuildFuseRequestUpdated(const GuildFuseRequestUpdateAction& action);
private:
    std::shared_ptr<FuseRequest> CreateOrUpdateFuseRequest(const Pb::Game::GuildFuseRequest& record);
    int32_t DonatedExperience(const FuseRequest& request, const std::vector<HeroId>& heroes) const;
    int32_t GuildPoints(const std::vector<HeroId>& heroes, int32_t experience, int32_t requiredExperience) const;
    void Donate(FuseRequest& request, const std::vector<HeroId>& heroes);
    void GiveDonatedExperience(const FuseRequest& request, Hero& hero, HeroFuseData& data);
    void RefreshGuildDonationCountResetAtTimestamp();

    std::vector<std::shared_ptr<FuseRequest>> requests;
    int64_t guildDonationResetAt = -1;                                      // not known yet
};

}
