/*
 * Decides when a rewarded video may be watched again and hands out what it earns: gems, a faster
 * chest, a boosted chest or a dungeon hero. A placement can have a pause after each view and a
 * limit of views per period, and the longer wait counts. The claims share one path, Claim, which
 * runs the given grant and, if it succeeds, counts the view, sends the change and posts the event.
 * View counts go back only through VideoAdResetCappedViewCounts, which has to be called for a
 * used-up limit to lift.
 */
#include "engine/rules/options/video_ad_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/noise.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <limits>

namespace Qor::Engine {

using namespace Pb::Messages;

bool VideoAdEngine::VideoAdEnabled() const { return conf.globals->VideoAdEnabled; }
bool VideoAdEngine::VideoAdActive(const std::string& placement) const {
    // An unknown placement or disabled ads give null here, and so count as inactive.
    auto* ad = VideoAdEnabled() ? conf.videoAds.Find(placement) : nullptr;
    return ad && ad->Active;                                                // a server may do without some
}

int32_t VideoAdEngine::VideoAdAvailableViews(const std::string& placement) const {
    // With 5 views per period and 2 already watched, 3 are left.
    return conf.videoAds.At(placement).ViewsPerCappingPeriod - player.VideoAdViews(placement);
}

// --- pauses and limits ---

static bool IsCapped(const VideoAdData& ad) { return ad.ViewsPerCappingPeriod > 0 && ad.CappingResetHours > 0; }

// The min guards against a clock that was set back. With a wait of 600 and a view 60 seconds in
// the future, the difference alone would give 660; this gives 600. Once the wait is over the
// result can be negative, so callers set their own lower bound.
static int64_t SecondsLeft(int64_t wait, int64_t since, int64_t now) { return std::min(wait, wait - SecondsBetween(since, now)); }

int64_t VideoAdEngine::VideoAdSecondsUntilCooldownOver(const VideoAdData& ad) const {
    if (ad.CooldownMinutes < 1) return 0;
    // For example, a pause of 10 minutes and a view 4 minutes ago leave 600 - 240 = 360 seconds.
    return std::max<int64_t>(0, SecondsLeft(ad.CooldownMinutes * int64_t(60), player.VideoAdLastViewed(ad.Id), clock.Time()));
}

// At least a second until the views have really been reset.
int64_t VideoAdEngine::VideoAdSecondsUntilCappingOver(const VideoAdData& ad) const {
    if (!IsCapped(ad) || player.VideoAdViews(ad.Id) < ad.ViewsPerCappingPeriod) return 0;
    // The limit holds until the count itself is reset, however late that is: with 24 hours and a
    // reset 25 hours ago, 86400 - 90000 is negative and becomes 1.
    return std::max<int64_t>(1, SecondsLeft(ad.CappingResetHours * int64_t(3600), player.VideoAdLastResetted(ad.Id), clock.Time()));
}

// Both waits have to be over, so the larger one counts: 360 seconds of pause and 7200 of limit
// give 7200. The largest int32_t stands for ads that are switched off, and longer waits are cut to
// it as well.
int32_t VideoAdEngine::VideoAdSecondsUntilNextView(const std::string& placement) const {
    constexpr int32_t never = std::numeric_limits<int32_t>::max();
    if (!VideoAdEnabled()) return never;
    auto& ad = conf.videoAds.At(placement);
    return int32_t(std::min<int64_t>(never, std::max(VideoAdSecondsUntilCooldownOver(ad), VideoAdSecondsUntilCappingOver(ad))));
}

bool VideoAdEngine::IsResetDue(const VideoAdData& ad) const {
    int64_t last = player.VideoAdLastResetted(ad.Id), now = clock.Time();
    // Daily limits go by the game day after the last reset, whatever the number of hours passed;
    // others need the full CappingResetHours. Both times are in milliseconds, hence HourMs.
    return ad.CappingResetType == VideoAdResetType::Daily ? NextGameDay(last, conf.globals->UtcOffset) < now
                                                          : now - last >= ad.CappingResetHours * HourMs;
}

void VideoAdEngine::VideoAdResetCappedViewCounts() {
    for (auto& [id, ad] : conf.videoAds) {
        if (!IsCapped(ad) || !IsResetDue(ad)) continue;
        // Taken anew for each placement, since every reset is sent as a change of its own.
        auto before = player.StateBefore();
        player.VideoAdResetViews(id, clock.Time());
        SendChange(std::move(before), C2S_VideoAdResetViews{.PlacementId = id, .Time = Now()});
    }
}

// --- claims ---

// Counts the view and tells server and client, if the reward could be given.
template<class Request, class Grant>
bool VideoAdEngine::Claim(const std::string& placement, Request request, Grant grant) {
    // Kept until the function returns, so that rewards given inside the grant carry this tracking
    // label.
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::watch_video_ad);
    callbacks.TrackRewardedVideo();
    callbacks.Metrics().TrackActivity("video_ad", placement);
    // The grant already changes the player, so the state has to be copied before it runs.
    auto before = player.StateBefore();
    auto event = std::make_shared<VideoAdRewardedEvent>();
    // A failed grant counts no view, sends nothing and posts nothing. It must therefore give up
    // before it has changed anything, because nothing is rolled back here.
    if (!grant(*event)) return false;
    player.VideoAdPlacementViewed(placement, clock.Time());
    request.PlacementId = placement;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    Post(event);
    return true;
}

// Drawn from the time of the previous view, so the amount stands until it is claimed.
std::shared_ptr<RewardData> VideoAdEngine::VideoAdReward(const std::string& placement) {
    auto& ad = conf.videoAds.At(placement);
    auto reward = std::make_shared<RewardData>();
    // Without the player's id, two players with the same time of last view would draw the same
    // amount.
    reward->Gems = QorNoise(Format("{0}.{1}", player.Id(), player.VideoAdLastViewed(placement))).Between(ad.RewardGemsMin, ad.RewardGemsMax);
    return reward;
}

// The rewards come from the caller, who has to get them before the claim: the claim records a new
// view time, and VideoAdReward would then draw from another seed.
bool VideoAdEngine::VideoAdMainMenuRewardClaim(const std::string& placement, const RewardData& rewards) {
    EngineLog.Debug("Giving video ad main menu rewards");
    conf.videoAds.At(placement);
    return Claim(placement, C2S_VideoAdMainMenuClaim(), [&](VideoAdRewardedEvent& event) {
        Econ econ{TrackingSource::hub, "watch_video_ad", placement, TargetCategory::none};
        metagame.RewardEngine->ClaimRewards(rewards, {{}, HeroSource::Internal, econ});
        event.GemsRewarded = rewards.Gems;
        return true;
    });
}

bool VideoAdEngine::VideoAdChestSpeedupClaim(const std::string& placement, const ChestId& id) {
    EngineLog.Debug("Giving chest speedup rewards");
    auto& ad = conf.videoAds.At(placement);
    auto& chest = metagame.InventoryEngine->GetChest(id);
    // Tested before Claim, so that a refused speedup isn't counted in the metrics either.
    if (chest.ChestStatus() != ChestStatus::Unlocking) {
        EngineLog.Error("Tried to speedup chest with ads but chest status was not unlocking {0}", chest.ChestStatus());
        return false;
    }
    return Claim(placement, C2S_VideoAdChestSpeedupClaim{.ChestId = chest.IdNumber}, [&](VideoAdRewardedEvent& event) {
        // The setting is in minutes and the timer takes seconds: 30 minutes skip 1800. An
        // unlocking chest is expected to have a timer; value() throws if it has none.
        chest.Timer.value().SkipTime(ad.SpeedupMinutes * int64_t(60));
        event.SpeedUpChestId = id;
        return true;
    });
}

bool VideoAdEngine::VideoAdChestBoostClaim(const std::string& placement, const ChestId& id) {
    EngineLog.Debug("Giving chest boost rewards");
    conf.videoAds.At(placement);
    auto& chest = metagame.InventoryEngine->GetChest(id);
    return Claim(placement, C2S_VideoAdChestBoostClaim{.ChestId = chest.IdNumber}, [&](VideoAdRewardedEvent& event) {
        // The event carries the chest that BoostChest returns, while the request names the one
        // that was boosted.
        auto extra = metagame.InventoryEngine->BoostChest(chest);
        event.BoostedChestId = extra->Id();
        event.BoostedChestRewards = extra;
        return true;
    });
}

std::optional<HeroDataId> VideoAdEngine::VideoAdDungeonHero(const DungeonId& dungeon) const {
    // The noise is picked by dungeon and running dungeon id, so asking again names the same hero
    // until that id moves on.
    return metagame.DungeonEngine->TryGetRandomHeroDropInDungeon(dungeon, metagame.NewPlayerNoise()[dungeon][player.GetRunningDungeonId()]);
}

bool VideoAdEngine::VideoAdDungeonBoostClaim(const std::string& placement, const DungeonId& dungeon) {
    EngineLog.Debug("Giving dungeon boost rewards");
    conf.videoAds.At(placement);
    if (!metagame.DungeonEngine->TryGetDungeon(dungeon)) {
        EngineLog.Error("Tried to boost dungeon with ads but dungeon was null. DungeonId: {0}", dungeon);
        return false;
    }
    return Claim(placement, C2S_VideoAdDungeonBoostClaim{.DungeonId = dungeon.StringValue()}, [&](VideoAdRewardedEvent& event) {
        auto hero = VideoAdDungeonHero(dungeon);
        // Gives up before anything is rewarded, as Claim needs.
        if (!hero) {
            EngineLog.Error("Tried to boost dungeon with ads but dungeon had no valid hero drops. DungeonId: {0}", dungeon);
            return false;
        }
        Econ econ{TrackingSource::challenge, "challenge_complete", dungeon.StringValue(), TargetCategory::challenge};
        event.BoostedDungeonId = dungeon;
        event.BoostedDungeonReward = metagame.HeroEngine->RewardHero(*hero, 1, HeroSource::Battle, econ);
        // Has to follow the draw and the reward: moved up, it would change the hero from the one
        // VideoAdDungeonHero named before the claim. Afterwards it lets the next boost draw
        // afresh.
        player.IncrementRunningDungeonId();
        return true;
    });
}

}
