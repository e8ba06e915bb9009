#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/rules/fusion_engine.h"

namespace Qor::Engine {

// Members ask the guild for heroes to feed to one of theirs; donors get gold and guild points.
class GuildFuseEngine : public RuleEngine {
public:
    explicit GuildFuseEngine(Engine::Metagame& metagame);
    ~GuildFuseEngine();
    const std::vector<std::shared_ptr<FuseRequest>>& GuildFuseRequests() const { return requests; }
    std::shared_ptr<FuseRequest> FindFuseRequest(const PlayerId& requester) const;  // null when there is none
    HeroId GuildFuseRequestHeroId() const;                                  // of the player's own request, or the empty id
    bool HasActiveFuseRequest() const;
    int64_t MilliSecondsUntilNextGuildFuseRequest() const;
    void GuildFuseRequestPost(const HeroId& hero);
    bool GuildFuseRequestDonate(const PlayerId& requester, const std::vector<HeroId>& heroes, bool force = false);
    std::optional<HeroFuseData> GuildFuseRequestCollect();
    int32_t GuildFuseRequestDonatedExp(const PlayerId& requester, const std::vector<HeroId>& heroes) const;
    int32_t GuildFuseRequestDonationSellPrice(const std::vector<HeroId>& heroes) const;
    int32_t GuildFuseRequestDonationGuildPoints(const PlayerId& requester, const std::vector<HeroId>& heroes) const;
    int32_t GetHeroBaseGuildPoints(int32_t stars) const;
    void ResetGuildDonationCounts();                                        // once a week
    int64_t MilliSecondsUntilGuildDonationsCountReset();
    Routine GuildFuseRequestsInitialized(const GuildFuseRequestsInitAction& action);
    Routine GuildFuseRequestUpdated(const GuildFuseRequestUpdateAction& action);
private:
    std::vector<std::shared_ptr<FuseRequest>> requests;
};

}
