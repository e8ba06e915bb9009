/*
 * Declares the questions and claims around video adverts, nearly all of them asked by the name of
 * a placement. The questions about views and pauses are const; fetching a reward, claiming and
 * resetting the counts are not.
 */
#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Rewards for watching video adverts, with pauses and limits for each placement.
class VideoAdEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool VideoAdEnabled() const;
    bool VideoAdActive(const std::string& placement) const;
    int32_t VideoAdAvailableViews(const std::string& placement) const;
    int32_t VideoAdSecondsUntilNextView(const std::string& placement) const;
    // Takes no placement, so a caller can't limit the reset to one.
    void VideoAdResetCappedViewCounts();
    std::shared_ptr<RewardData> VideoAdReward(const std::string& placement);
    void VideoAdMainMenuRewardClaim(const std::string& placement, const RewardData& rewards);
    void VideoAdChestSpeedupClaim(const std::string& placement, const ChestId& chest);
    void VideoAdChestBoostClaim(const std::string& placement, const ChestId& chest);
    void VideoAdDungeonBoostClaim(const std::string& placement, const DungeonId& dungeon);
    std::string IronSrcAppId;
};

}
