/*
 * Shows the gifts of the month: a card for each of the 28 regular days, one extra card for the
 * days after them, and a header with the hero of the month and the time left. Fill draws all cards
 * from the state of the DailyRewardEngine, and Claim asks that engine for a gift, then redraws the
 * day and the one after it. If closesOnClaim is set, a successful claim also starts CloseLater,
 * which closes the screen. RefreshTimers keeps the header current and fills the cards again when
 * the day has changed.
 */
#include "client/screens/chests/daily_rewards.h"

#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/events/achievement_client.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr int32_t Regular = 28;                                      // days with a gift of their own; the hero of the month comes last

struct DailyRewards::Parts : ViewOf<DailyRewards::Parts> {
    static inline const Strings Of{"Screens/DailyRewards"};
    Link<Button> CloseButton{*this, "CloseButton"};
    Link<Object> Rewards{*this, "Rewards"}, Extra{*this, "ExtraReward"};
    Link<Text> HeaderTitle{*this, "HeaderTitle"}, HeaderDescription{*this, "HeaderDescription"};
    Link<Image> HeroPortrait{*this, "HeroPortrait"};
};

// Serves two layouts. Not every part is in both, so ShowGift and Show test the optional Hero,
// Amount, Normal, Past and Buy before using them.
struct DailyRewards::Day : ViewOf<DailyRewards::Day> {
    static inline const Strings Of{"Menu/DailyRewardLayout", "Menu/DailyRewardLong"};
    Link<Text> Date{*this, "Date"}, Amount{*this, "Amount", Optional}, ExtraDescription{*this, "ExtraRewardDescription", Optional};
    Link<Image> Icon{*this, "RewardIcon"}, Hero{*this, "HeroCard", Optional};
    Link<Object> Reward{*this, "Reward"}, Claimed{*this, "Claimed"}, Normal{*this, "BackgroundNormal", Optional},
        Past{*this, "BackgroundClaimed", Optional};
    Link<Button> Claim{*this, "ClaimButton"}, Buy{*this, "BuyButton", Optional};
};

DailyRewards::DailyRewards(MetaClient& client)
    : ClientBase(client, ScreenType::DailyRewards), parts(Bound<Parts>()), extra(std::make_unique<Day>()) {
    extra->Bind(*parts->Extra);
    OnBack(*parts->CloseButton, 100, [this] { Close(); });
}
DailyRewards::~DailyRewards() = default;

void DailyRewards::OpenDailyRewards(bool force, bool closeOnClaim) {
    screens.GoToScreen(ScreenType::DailyRewards, {.Force = force});
    // Claim hides the cross when the screen is about to close by itself, so each opening brings it
    // back.
    parts->CloseButton->Owner().SetActive(true);
    Fill();
    // Reads the claim buttons that Fill has just set. With nothing to claim among the regular days
    // the screen stays until the player closes it; the extra card isn't looked at.
    closesOnClaim = closeOnClaim && std::ranges::any_of(days, [](auto& day) { return day->Claim->Owner().ActiveSelf(); });
    ShowHeader();
    metagame.DailyRewardEngine->UnlockDailyRewards();
    hub.MarkerManager->RefreshAllMarkers();
}

void DailyRewards::Fill() {
    // RefreshTimers compares with this to notice a new day.
    filledOn = metagame.DailyRewardEngine->CurrentDay();
    while (days.size() < size_t(Regular)) days.emplace_back(std::make_unique<Day>())->Bind(world.The<Content>().Make(Day::Of.front(), *parts->Rewards));
    // The cards are made once and used again for every later month. Days count from 1 and the
    // vector from 0.
    for (int32_t day = 1; day <= Regular; day++) Show(*days[size_t(day) - 1], day);
    ShowExtra();
}

// --- a day ---

int32_t DailyRewards::DaysOfMonth() const { return DateOf(GameTime(game.Clock.Time(), conf.globals->UtcOffset)).DaysInMonth; }

HeroDataId DailyRewards::HeroOf(int32_t day) const {
    auto& rules = *metagame.DailyRewardEngine;
    auto& gift = rules.GetDailyRewardData(day);
    auto* month = rules.GetCurrentDailyRewardMonthData();
    // The last regular day gives the hero of the month, whatever the gift's own data says, or none
    // if no month is configured.
    if (day == Regular) return month ? month->HeroId : HeroDataId();
    if (gift.HeroCount < 1) return {};
    // Without a list to choose from, or a month to choose by, the gift names its hero directly.
    if (gift.ElementHeroIds.empty() || !month) return gift.HeroId;
    // Takes the first hero of the list that has the month's element. If the month asks for water
    // and the list holds fire, water and earth, it is the second; if none fits, the first of the
    // list stands in.
    auto own = std::ranges::find(gift.ElementHeroIds, month->Element, [this](auto& id) { return conf.heroes.At(id).Elements; });
    return own == gift.ElementHeroIds.end() ? gift.ElementHeroIds.front() : *own;
}

void DailyRewards::ShowGift(Day& view, int32_t day) {
    auto& gift = metagame.DailyRewardEngine->GetDailyRewardData(day);
    auto hero = HeroOf(day);
    struct Kind { int32_t Count; const char *Sprite, *Info, *Amount; };
    // Energy is the fallback, shown even when its count is 0.
    Kind shown{gift.Energy, "Energy", "PlayerEnergy", "{0}"};
    // A card has room for one gift, and the last kind with a count above 0 wins. A day with 20
    // energy and 50 gems shows 50 gems, and a hero beats them all. The hero of the month counts as
    // 1.
    for (auto kind : {Kind{gift.RareSummons, "RareSummon", "RareSummon", "x{0}"}, {gift.HonorSummons, "HonorSummon", "HonorSummon", "x{0}"},
                      {gift.Gems, "Gem", "GemsUsed", "{0}"}, {hero.IsEmpty() ? 0 : day == Regular ? 1 : gift.HeroCount, "", "", "x{0}"}})
        if (kind.Count > 0) shown = kind;
    view.Icon->Owner().SetActive(hero.IsEmpty());
    view.Icon->Sprite = shown.Sprite;
    if (view.Hero) {
        view.Hero->Owner().SetActive(!hero.IsEmpty());
        view.Hero->Sprite = hero.IsEmpty() ? "" : Format("{0}_Portrait", PortraitOf(metagame, hero));
    }
    if (view.Amount) {
        // A single item needs no number; from 2 on it is shown, as x2 for summons and heroes or as
        // a bare 2 for gems and energy.
        view.Amount->Owner().SetActive(shown.Count > 1);
        view.Amount->SetText(Format(shown.Amount, shown.Count));
    }
    // Cards are filled many times, so the info button is added once and found again later.
    auto& touch = view.Reward->GetOrAdd<InfoButton>();
    touch.SetInfoId(shown.Info);
    touch.OnClick.Clear();                                                  // last month a hero may have stood here
    if (!hero.IsEmpty()) OnTap(touch, [this, hero] { meta.HeroInfo->OpenHeroInfo(hero, {.ShowAvailability = true}); }, "");
}

void DailyRewards::Show(Day& view, int32_t day) {
    auto& rules = *metagame.DailyRewardEngine;
    // Gifts are taken in order and not by date: with 7 claimed, day 8 is next even if today is the
    // 10th.
    int32_t today = rules.CurrentDay(), next = rules.DailyRewardDaysClaimed() + 1, length = DaysOfMonth();
    // One free gift a day: if the last claim was made today, nothing more can be claimed until
    // tomorrow.
    bool isClaimed = rules.IsDailyRewardClaimed(day), isTaken = rules.DailyRewardLastClaimedOnDay() >= today;
    bool canClaim = !isClaimed && day == next && !isTaken;
    // On the last day the next regular gift can be bought once the free one is taken. In a month
    // of 30 days, on the 30th with 20 claimed, that is day 21. The extra days can't be bought.
    bool canBuy = !isClaimed && !canClaim && day == next && today >= length && day <= Regular;      // the last chance of the month
    // The extra card reads 29+ for whichever later day it stands.
    view.Date->SetText(day <= Regular ? Format("{0} {1}", Localized("word.day"), day) : Format("{0} {1}+", Localized("word.day"), Regular + 1));
    ShowGift(view, day);
    view.Claimed->SetActive(isClaimed);
    if (view.Normal) view.Normal->SetActive(!isClaimed);
    if (view.Past) view.Past->SetActive(isClaimed);
    view.Claim->Owner().SetActive(canClaim);
    OnTap(*view.Claim, [this, day] { Claim(day); });
    if (!view.Buy) return;
    view.Buy->Owner().SetActive(canBuy);
    view.Buy->Owner().InChildren<Text>(true)->SetText(rules.DailyRewardClaimCost());
    OnTap(*view.Buy, [this, day] { Claim(day); });                          // the rules ask first
}

void DailyRewards::Show(int32_t day) {
    // Claim also passes the day after, so day 29 ends up at the extra card. The size check covers
    // a call from ShowClaimed before the screen was ever filled.
    if (day <= Regular && size_t(day) <= days.size()) Show(*days[size_t(day) - 1], day);
    else ShowExtra();
}

void DailyRewards::ShowExtra() {
    auto& rules = *metagame.DailyRewardEngine;
    // The card stands for day 29 until that one is claimed, then moves on. With 10 claimed, max
    // lifts 11 to 29; with 29 claimed and the last claim on the 29th, it becomes 30.
    int32_t day = std::max(Regular + 1, std::min(rules.DailyRewardLastClaimedOnDay(), rules.DailyRewardDaysClaimed()) + 1);
    // A month of 28 days has no extra card, and one of 30 days loses it once day 30 is claimed, as
    // 30 >= 31 fails.
    bool hasSuch = DaysOfMonth() >= day;
    parts->Extra->SetActive(hasSuch);
    if (!hasSuch) return;
    Show(*extra, day);
    extra->ExtraDescription->SetText(Format(Localized("dailyrewards.extrarewarddescription"), rules.GetDailyRewardData(day).Energy));
}

void DailyRewards::ShowHeader() {
    auto& rules = *metagame.DailyRewardEngine;
    // Today counts too: on the 28th of a month of 30 days 3 are left, and on the 30th 1, which
    // selects the text for the last day.
    int32_t left = DaysOfMonth() - rules.CurrentDay() + 1;
    auto time = FormatToTime(metagame, rules.SecondsUntilNextDay(), true, false, Str::TimeFormat::Full);
    parts->HeaderDescription->SetText(Format(Localized(left > 1 ? "dailyrewards.header" : "dailyrewards.header.last"), time, left));
    auto hero = HeroOf(Regular);
    parts->HeaderTitle->SetText(hero.IsEmpty() ? "" : conf.heroes.At(hero).Name());
    parts->HeroPortrait->Sprite = hero.IsEmpty() ? "" : Format("{0}_Figure", PortraitOf(metagame, hero));
}
void DailyRewards::RefreshTimers() {
    ShowHeader();
    if (filledOn != metagame.DailyRewardEngine->CurrentDay()) Fill();       // midnight has brought another gift
}

// --- what the player does ---

void DailyRewards::Claim(int32_t day) {
    auto reward = metagame.DailyRewardEngine->TryClaimDailyReward(day);
    if (reward) {
        hub.RefreshPlayerStats();
        hub.MarkerManager->RefreshAllMarkers();
        meta.AchievementClient->RefreshDailyRewardsProgress();
    }
    // Redrawn even if the claim failed, so the cards show what the rules say. The next day changes
    // too, as it may now be up for sale.
    Show(day);
    Show(day + 1);
    if (!reward) return;
    meta.RewardIconSelect->Instantiate(*reward);
    // On the last day of the month the screen stays open, since further gifts can be bought then.
    if (!closesOnClaim || metagame.DailyRewardEngine->CurrentDay() >= DaysOfMonth()) return;
    parts->CloseButton->Owner().SetActive(false);                           // a finger on its way there would find the main menu
    Start("CloseDailyRewards", CloseLater());
}

// Unlike Claim this asks the rules for no gift. It redraws the cards and puts the reward together
// from the data of the day.
void DailyRewards::ShowClaimed(int32_t day) {
    Show(day);
    Show(day + 1);
    auto& gift = metagame.DailyRewardEngine->GetDailyRewardData(day);
    RewardData reward;
    // One entry for each copy: a HeroCount of 2 lists the same hero twice, and a negative one
    // counts as 0.
    reward.HeroIds.assign(size_t(std::max(gift.HeroCount, 0)), HeroOf(day));
    reward.Gems = gift.Gems, reward.Energy = gift.Energy, reward.HonorSummons = gift.HonorSummons, reward.RareSummons = gift.RareSummons;
    meta.RewardIconSelect->Instantiate(reward);
}

Routine DailyRewards::CloseLater() {
    co_yield WaitSeconds(1.2f);                                             // the gift is seen first
    if (!closesOnClaim) co_return;                                          // it was closed and opened again
    // Has to be asked before Close, which takes the screen away.
    bool wasInFront = screens.CurrentWindowScreen() == ScreenType::DailyRewards;
    Close();
    // The hold lives until the routine ends, so the block lasts for the 0.6 seconds below. If
    // another window was in front, nothing is blocked.
    auto untilSeen = wasInFront ? hub.ActionBlocker->Block() : Hold();      // a finger may be on its way to the cross
    co_yield WaitSeconds(0.6f);                                             // before the blocker shows that one has to wait
}

void DailyRewards::Close() {
    hub.MarkerManager->RefreshAllMarkers();
    screens.DisableScreen(ScreenType::DailyRewards);                        // also below a hero's page
    // Also tells a CloseLater that is still waiting to end without closing anything.
    closesOnClaim = false;
}

}
