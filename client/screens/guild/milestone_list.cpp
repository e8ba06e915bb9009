/*
 * Builds the ladder of guild boss prizes, its scale of kill marks and the bar that climbs beside
 * it, and claims prizes on a tap. Fill comes first: it sets the event and the levels that the
 * other methods read, then makes rows, marks and bar. Rows, levels and reward tiers share one
 * index, the lowest tier being 0, though the rows are created from the highest down.
 * MilestoneProgress turns kills into a share of the way for both marks and bar, so the two agree.
 */
#include "client/screens/guild/milestone_list.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/ui/tap.h"
#include "client/visuals/effect_handler.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/monster_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "platform/content/content.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr float RowHeight = 104, RowGap = 8;

float MilestoneProgress(int32_t kills, const std::vector<int32_t>& levels) {
    if (kills == 0) return 0;
    if (levels.empty()) return 0.5f;
    float part = 1 / float(levels.size()), middle = 0.5f * part;
    if (kills < levels.front() && levels.size() > 1) return middle * float(kills) / float(levels.front());
    // Stops at the last level that is not above kills. Equal neighbours are stepped over together,
    // so the division at the end never meets a zero gap.
    size_t i = 0;
    while (i + 1 < levels.size() && levels[i + 1] <= kills) i++;
    float reached = float(i) * part + middle;
    if (i + 1 == levels.size()) return reached;
    return reached + part * float(kills - levels[i]) / float(levels[i + 1] - levels[i]);
}
void MilestoneList::Bind(Object& list) { parts.Bind(list); }

// The button and the highlight need a reached, unclaimed tier. Once claimed, the icon and the
// items fade to half and the overlay covers the row.
void MilestoneList::Row::Show(bool isReached, bool isClaimed) {
    NormalBG->SetActive(!isReached);
    HighlightedBG->SetActive(isReached && !isClaimed);
    CollectedOverlay->SetActive(isClaimed);
    CollectButton->SetActive(isReached && !isClaimed);
    for (auto* past : {&TierIcon, &Items}) (*past)->GetOrAdd<VisibilityGroup>().Alpha = isClaimed ? 0.5f : 1;
}

// The dearer, the richer it looks: two tiers each.
void MilestoneList::Row::ShowTier(int32_t tierFromTop) {
    static constexpr struct { const char *Icon, *Ground; } looks[]{{"MilestoneIcon5", "MilestoneRankBG04"},
                                                                   {"MilestoneIcon4", "MilestoneRankBG03"},
                                                                   {"MilestoneIcon3", "MilestoneRankBG02"},
                                                                   {"MilestoneIcon2", "MilestoneRankBG01"}};
    // Tiers 1 and 2 take the first look, 3 and 4 the second, 5 and 6 the third; the cap gives the
    // last look to 7 and all below it.
    auto& look = looks[std::min((tierFromTop - 1) / 2, 3)];
    TierIcon->GetOrAdd<Image>().Sprite = look.Icon;
    for (auto& ground : NormalBG->Children()) ground->SetActive(ground->Name == look.Ground);
}

void MilestoneList::Fill(const GuildBossEventDataId& newEvent, Action whenChestOpens) {
    // Set before anything else, since Kills() asks for the kills of this event.
    event = newEvent;
    chestOpens = std::move(whenChestOpens);
    auto& metagame = meta.Hub.Game.Metagame();
    auto& data = metagame.Conf.guildBossEvents.At(event);
    auto* monster = metagame.Conf.monsters.Find(metagame.GuildBossEngine->GetCurrentGuildBossDataId(event));
    levels = data.PersonalTierLevels;
    // Cut to the shorter of the two lists, so that each level left has a reward at the same index.
    levels.resize(std::min(levels.size(), data.PersonalRewardTiers.size()));
    rows.clear();
    rows.resize(levels.size());
    DespawnChildren(*parts.Rewards);
    // Runs from the highest tier down so that its row is made first, while rows stays indexed by
    // tier. With four tiers, index 3 is tier 1 from the top.
    for (size_t i = levels.size(); i-- > 0;) {
        auto& row = *(rows[i] = std::make_unique<Row>());
        row.Bind(parts.Root().World().The<Content>().Make(Row::Of.front(), *parts.Rewards));
        int32_t tier = int32_t(i);
        row.ShowTier(int32_t(levels.size()) - tier);
        row.Show(Kills() >= levels[i], metagame.Player.IsGuildBossMilestoneRewardClaimed(event, tier));
        // The tier is captured by value, but the list by pointer, so it has to outlive its
        // buttons.
        OnTap(row.CollectButton->GetOrAdd<Button>(), [this, tier] { Collect(tier); });
        auto& reward = metagame.Conf.guildBossRewards.At(data.PersonalRewardTiers[i]);
        auto hero = metagame.GuildBossEngine->TryGetGuildBossRewardHeroId(event, tier);
        meta.Rewards->RefreshRewardItems(*row.Items, reward,
                                         {.Id = Format("GuildBossMilestone-{0}", reward.Id),
                                          .Elements = monster ? (*monster)->Elements : std::vector<Elements>(),
                                          .RewardHero = hero.value_or(HeroDataId()),
                                          .InTwoLines = true,
                                          .RewardPrefab = "Menu/RewardAmount"});
    }
    // Marks come before the bar because FillMarks sets the height of the way, which ShowBar
    // multiplies.
    FillMarks();
    ShowBar(Kills());
}

void MilestoneList::FillMarks() {
    DespawnChildren(*parts.Marks);
    if (levels.empty()) return;
    // The last row has no gap after it: four rows give 4 * 112 - 8 = 440.
    float height = float(levels.size()) * (RowHeight + RowGap) - RowGap;
    parts.Way->SetH(height);
    auto& content = parts.Root().World().The<Content>();
    // Makes one mark for every kill from the highest level down to 1, so the number of objects
    // grows with that level, not with the number of tiers.
    for (int32_t kills = levels.back(); kills >= 1; kills--) {
        bool isTier = std::ranges::count(levels, kills);
        auto& mark = content.Make(isTier ? "GuildBossMilestoneRewardProgressRank" : "GuildBossMilestoneRewardProgressLine", *parts.Marks);
        if (isTier) {
            mark.Search("Text")->GetOrAdd<Text>().SetText(kills);
            mark.Search("Reached")->SetActive(kills <= Kills());
        } else mark.SetSiblingIndex(0);                                     // below the numbers
        auto place = mark.Place();
        // Insets count from the top but progress from the bottom, hence 1 minus progress. On a way
        // of 440, a tier at 0.875 gets 55 - 20 = 35.
        place.Inset.Top = (1 - MilestoneProgress(kills, levels)) * height - (isTier ? 20 : 1.5f);
        mark.SetPlace(place);
    }
}

// Null for a tier without a row. The row belongs to the list, and the next Fill destroys it.
MilestoneList::Row* MilestoneList::Find(int32_t tier) {
    return tier >= 0 && size_t(tier) < rows.size() ? rows[size_t(tier)].get() : nullptr;
}

int32_t MilestoneList::Kills() const { return meta.Hub.Game.Metagame().GuildBossEngine->GetGuildBossKills(event); }

// Indexes levels unchecked, so the tier must be below levels.size().
bool MilestoneList::CanCollect(size_t tier) const {
    return Kills() >= levels[tier] && !meta.Hub.Game.Player().IsGuildBossMilestoneRewardClaimed(event, int32_t(tier));
}
int32_t MilestoneList::ToCollect() const {
    int32_t count = 0;
    for (size_t i = 0; i < levels.size(); i++) count += CanCollect(i);
    return count;
}

void MilestoneList::ShowBar(int32_t kills) {
    parts.NewBar->SetActive(false);
    // On a way of 440, progress of 0.5 gives a bar of 220. The lower bound keeps the height from
    // going negative.
    parts.Bar->SetH(parts.Way->Place().H.Value * std::max(MilestoneProgress(kills, levels), 0.0f));
}

// Grows Bar from nothing to the old progress, then NewBar from there to the new one. The speed is
// constant, the whole way taking one second, so a gain from 0.375 to 0.5 lasts an eighth of a
// second.
Routine MilestoneList::FillBar(int32_t from, int32_t to) {
    constexpr float secondsForAll = 1;
    float start = MilestoneProgress(from, levels), end = MilestoneProgress(to, levels);
    float height = parts.Way->Place().H.Value, passed = 0;
    for (auto [bar, first, last] : {std::tuple(&parts.Bar, 0.0f, start), {&parts.NewBar, start, end}}) {
        auto& object = **bar;
        object.SetActive(last > first);
        for (passed = 0; passed < (last - first) * secondsForAll; passed += object.World().Time.Delta) {
            object.SetH(height * (first + passed / secondsForAll));
            co_yield Nothing;
        }
        // Frames rarely end exactly on time, so the final height is set outright.
        object.SetH(height * last);
    }
}

void MilestoneList::CenterReached() {
    size_t reached = 0;
    for (size_t i = 0; i < levels.size(); i++)
        if (Kills() >= levels[i]) reached = i;
    Center(reached);
}
// Searches from the top and returns -1, without scrolling, when nothing waits.
int32_t MilestoneList::CenterWaiting() {
    for (size_t tier = levels.size(); tier-- > 0;) {
        if (!CanCollect(tier)) continue;
        Center(tier);
        return int32_t(tier);
    }
    return -1;
}
void MilestoneList::Center(size_t tier) {
    auto view = parts.Root().TryGet<WexlScrollRect>();
    // Maps the lowest tier to 0 and the highest to 1. A single tier takes the middle, which also
    // avoids dividing by zero.
    if (view && !levels.empty()) view->CenterToPosition(levels.size() > 1 ? float(tier) / float(levels.size() - 1) : 0.5f);
}

// The tier needs a row from the last Fill, as the tiers captured by the buttons have.
void MilestoneList::Collect(int32_t tier) {
    auto* row = Find(tier);
    auto result = meta.Hub.Game.Metagame().GuildBossEngine->TryClaimGuildBossMilestoneRewards(event, tier);
    if (result != ClaimRewardResult::Fail)
        meta.Hub.EffectHandler->InstantiateEffect(row->Root(), Effect::Other, "GuildBossMilestoneReward",
                                                  {.Parent = &meta.Hub.DialogCanvas});
    row->Show(true, true);
    meta.Hub.RefreshPlayerStats();
    // Only a reward that came as a chest calls back, and only if Fill was given something to call.
    if (result == ClaimRewardResult::SuccessChest && chestOpens) chestOpens();
}

}
