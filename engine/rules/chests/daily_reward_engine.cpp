/*
 * Gives the player a reward for a day of the current month, free once a day and for gems beyond
 * that. Both forms of TryClaimDailyReward check the day and then meet in Claim, which pays out,
 * updates the counters and sends one request. The stored counters belong to the stored month:
 * until a claim in a new month calls StartMonth, the getters here answer 0 for them. Days follow
 * game time, which is the clock shifted by the configured offset.
 */
#include "engine/rules/chests/daily_reward_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/overrides.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// A claim in the current month also counts as unlocked, even when the player's flag isn't set.
bool DailyRewardEngine::DailyRewardsUnlocked() const { return player.DailyRewardsUnlocked() || DailyRewardDaysClaimed() > 0; }

void DailyRewardEngine::UnlockDailyRewards() {
    // This tests the player's own flag and not the wider method above, so the request goes out
    // once, when the flag is really set.
    if (player.DailyRewardsUnlocked()) return;
    auto before = player.StateBefore();
    player.UnlockDailyRewards();
    SendChange(std::move(before), Pb::Messages::C2S_DailyRewardsUnlock());
}

// --- days and months ---

int64_t DailyRewardEngine::GameTime() const { return Engine::GameTime(clock.Time(), conf.globals->UtcOffset); }

int32_t DailyRewardEngine::CurrentDay() const {
    // A positive override replaces the day for claims, but not the month or the time left until
    // tomorrow.
    int32_t chosen = ConfigurationOverride::Instance().CurrentDay;
    return chosen > 0 ? chosen : DateOf(GameTime()).Day;
}

// 0 in the last second of the day.
int32_t DailyRewardEngine::SecondsUntilNextDay() const {
    constexpr int64_t secondsOfDay = 86'400;
    int64_t seconds = GameTime() / 1000 % secondsOfDay;
    // At midnight this gives 86,399.
    return int32_t(secondsOfDay - 1 - seconds);
}

int32_t DailyRewardEngine::DaysSinceLastDailyRewardClaimed() const {
    auto today = DateOf(GameTime());
    // When all days of the month are claimed, nothing more is due. For a month of 30 days that is
    // the case from 30 claims on.
    if (DailyRewardDaysClaimed() >= today.DaysInMonth) return 0;
    return player.DailyRewardLastClaimedOnDay() < today.Day ? 1 : 0; // also a day of last month
}

// A month lasts until the next one of the list begins, the last one for ever.
const DailyRewardMonthData* DailyRewardEngine::GetCurrentDailyRewardMonthData() const {
    const DailyRewardMonthData* month = nullptr;
    for (auto& [id, next] : conf.dailyRewardMonths) {
        // Months without a start date are left out and don't end the one before them.
        if (next.StartDate.empty()) continue;
        // Each month is tested once its successor is known, since that one's start is its end. The
        // list must therefore be in order of the start dates. The last month has no successor and
        // is returned after the loop.
        if (month && GetEventRange(month->StartDate, next.StartDate, false, clock.Time()).IsWithinRange(GameTime())) return month;
        month = &next;
    }
    return month;
}

bool DailyRewardEngine::IsCurrentMonthStored() const {
    auto* month = GetCurrentDailyRewardMonthData();
    return month && player.DailyRewardMonthId() == month->Id;
}

// A player with no stored month hasn't seen a change, so this is false for him.
bool DailyRewardEngine::DailyRewardMonthChanged() const { return !player.DailyRewardMonthId().IsEmpty() && !IsCurrentMonthStored(); }

const DailyRewardData& DailyRewardEngine::GetDailyRewardData(int32_t day) const {
    auto* reward = conf.dailyRewards.Find(day);
    return reward ? *reward : conf.dailyRewards.At(1);
}

// --- claims ---

int32_t DailyRewardEngine::DailyRewardDaysClaimed() const { return IsCurrentMonthStored() ? player.DailyRewardDaysClaimed() : 0; }
int32_t DailyRewardEngine::DailyRewardLastClaimedOnDay() const { return IsCurrentMonthStored() ? player.DailyRewardLastClaimedOnDay() : 0; }
int32_t DailyRewardEngine::DailyRewardDaysPurchasedWithGems() const {
    return IsCurrentMonthStored() ? player.DailyRewardDaysPurchasedWithGems() : 0;
}

bool DailyRewardEngine::CanClaimDailyReward(int32_t day) const {
    // Day 4 can be claimed with 3 days claimed, provided that the 4th has come. The month is
    // checked as well, because Claim dereferences it without a test.
    return !IsDailyRewardClaimed(day) && day <= CurrentDay() && GetCurrentDailyRewardMonthData();
}

// The price rises with each day bought this month: after 2 bought days the next costs three times
// the basic price. It starts again at the basic price in a new month.
int32_t DailyRewardEngine::DailyRewardClaimCostMultiplier() const { return DailyRewardDaysPurchasedWithGems() + 1; }
int32_t DailyRewardEngine::DailyRewardClaimCost() const {
    return DailyRewardClaimCostMultiplier() * metagame.ShopEngine->GemCost(ShopDataId("DailyReward"));
}

std::shared_ptr<RewardData> DailyRewardEngine::TryClaimDailyReward(int32_t day) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::claim_or_buy_daily_reward);
    if (!CanClaimDailyReward(day)) return nullptr;
    // The claim doesn't happen here: the question is posted, and its call starts the purchase.
    // Null thus also means that the player has been asked.
    if (DailyRewardLastClaimedOnDay() == CurrentDay()) { // today's free claim is used
        auto question = Info("DailyReward.ExtraConfirmation", {DailyRewardClaimCost()});
        question->Calls = {[&game = game, day] { GameExts::ShopBuyDailyReward(game, day); }};
        Post(question);
        return nullptr;
    }
    PaidClaim free;
    // The state and the time are taken before Claim changes the player. A paid claim brings its
    // own, from before the gems were spent.
    free.StateBefore = player.StateBefore();
    free.Time = clock.Time();
    return Claim(day, "collect_login_reward", std::move(free));
}

std::shared_ptr<RewardData> DailyRewardEngine::TryClaimDailyReward(int32_t day, PaidClaim claim) {
    // The day is checked again, as it may have been claimed since the purchase began.
    return CanClaimDailyReward(day) ? Claim(day, "purchase_login_reward", std::move(claim)) : nullptr;
}

std::shared_ptr<RewardData> DailyRewardEngine::Claim(int32_t day, const std::string& action, PaidClaim claim) {
    Econ econ{TrackingSource::system, action, std::to_string(day), TargetCategory::login_reward};
    auto& reward = GetDailyRewardData(day);
    auto& month = *GetCurrentDailyRewardMonthData();
    auto hero = HeroOf(reward, day, month);
    // This has to come before the counters are raised, or the new claim would be added to last
    // month's and then reset.
    if (!IsCurrentMonthStored()) StartMonth(month.Id);

    auto given = std::make_shared<RewardData>();
    given->Energy = reward.Energy;
    given->Gems = reward.Gems;
    given->HonorSummons = reward.HonorSummons;
    given->RareSummons = reward.RareSummons;
    // given has no heroes yet at this point, so ClaimRewards handles just the energy, gems and
    // summons. Heroes are given one by one below and then listed for the caller and the request.
    metagame.RewardEngine->ClaimRewards(*given, {{month.Element}, HeroSource::DailyReward, econ});

    for (int32_t i = 0; i < reward.HeroCount && !hero.IsEmpty(); i++) {
        metagame.HeroEngine->RewardHero(hero, 1, HeroSource::DailyReward, econ);
        given->HeroIds.push_back(hero);
    }

    // The gems decide which counter grows, and a purchase raises the price of the next one.
    if (claim.GemsUsed != 0)
        player.IncrementDailyRewardDaysPurchasedWithGems();
    else
        player.IncrementDailyRewardDaysClaimed();
    // A paid claim sets the day too.
    player.SetDailyRewardLastClaimedDay(CurrentDay());

    Pb::Messages::C2S_DailyRewardClaim request;
    request.MonthId = month.Id.StringValue();
    request.Time = CreateTimestamp(claim.Time);
    request.GemsUsed = claim.GemsUsed;
    for (auto& id : given->HeroIds) request.HeroDataIds.push_back(id.StringValue());
    SendChange(std::move(claim.StateBefore), std::move(request));
    return given;
}

// The day of the last claim stays: a claim on the last day of a month is no reason for a second one.
void DailyRewardEngine::StartMonth(const DailyRewardMonthDataId& month) {
    auto& stored = player.MutableState().DailyReward;
    // A player who has never claimed may have no such record yet.
    if (!stored) stored = std::make_shared<Pb::Game::DailyRewardState>();
    stored->MonthId = month.StringValue();
    player.ResetDailyRewardDaysClaimed();
    player.ResetDailyRewardDaysPurchasedWithGems();
}

HeroDataId DailyRewardEngine::HeroOf(const DailyRewardData& reward, int32_t day, const DailyRewardMonthData& month) const {
    constexpr int32_t dayOfTheMonthsHero = 28;
    // On day 28 the month's own hero comes before whatever the reward names, but the number of
    // heroes is still the reward's HeroCount.
    if (day == dayOfTheMonthsHero) return month.HeroId;
    return reward.ElementHeroIds.empty() ? reward.HeroId : PickHeroOfElement(reward.ElementHeroIds, month.Element);
}

HeroDataId DailyRewardEngine::PickHeroOfElement(const std::vector<HeroDataId>& heroes, Elements element) const {
    auto found = std::ranges::find_if(heroes, [&](auto& hero) { return conf.heroes.At(hero).Elements == element; });
    // Without a hero of the month's element the first of the list is given. The list mustn't be
    // empty, which HeroOf checks before it calls this.
    return found == heroes.end() ? heroes.front() : *found;
}

}
