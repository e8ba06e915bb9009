#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Rewards for watching video adverts, with pauses and limits for each placement. A claim follows a view that the advert service
// has reported as complete.
class VideoAdEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool VideoAdEnabled() const;
    bool VideoAdActive(const std::string& placement) const;
    int32_t VideoAdAvailableViews(const std::string& placement) const;
    int32_t VideoAdSecondsUntilNextView(const std::string& placement) const;        // below 1: now
    void VideoAdResetCappedViewCounts();

    std::shared_ptr<RewardData> VideoAdReward(const std::string& placement);        // what the next claim of the main menu gives
    std::optional<HeroDataId> VideoAdDungeonHero(const DungeonId& dungeon) const;         // who comes with the next claim there, if anybody
    // Each tells whether it gave anything.
    bool VideoAdMainMenuRewardClaim(const std::string& placement, const RewardData& rewards);
    bool VideoAdChestSpeedupClaim(const std::string& placement, const ChestId& chest);
    bool VideoAdChestBoostClaim(const std::string& placement, const ChestId& chest);
    bool VideoAdDungeonBoostClaim(const std::string& placement, const DungeonId& dungeon);
    std::string IronSrcAppId;                                               // ours at the advert network
private:
    int64_t VideoAdSecondsUntilCooldownOver(const VideoAdData& ad) const;
    int64_t VideoAdSecondsUntilCappingOver(const VideoAdData& ad) const;
    bool IsResetDue(const VideoAdData& ad) const;
    template<class Request, class Grant>
    bool Claim(const std::string& placement, Request request, Grant grant);
};

}
