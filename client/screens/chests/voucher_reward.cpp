/*
 * Turns what a voucher holds into a RewardData, the form in which the client shows rewards.
 * ReadVoucher first yields the heroes, items, hero pieces, stones, keys and runes, then the plain
 * amounts are copied from the voucher itself, and its scroll counts are turned into entries. Runes
 * and scrolls are spread over parallel vectors in which one index describes one entry, so code
 * that appends to one of them has to append to its siblings too.
 */
#include "client/screens/chests/voucher_reward.h"

#include "engine/player/player.h"
#include "engine/rules/chests/voucher_content.h"

namespace Qor::Client {

using namespace Engine;
using Pb::Game::Voucher;

// Looks for an entry that agrees in rarity, quality, set and main stat and raises its count, or
// else appends to all five vectors. Two equal runes and a different one give RuneCounts {2, 1}.
static void AddRune(RewardData& reward, const VoucherContent::RuneKind& rune) {              // those alike are counted together
    // Runes without a main stat are filed under a default RuneStat, so they can match each other.
    auto stat = rune.MainStat.value_or(RuneStat());
    size_t i = 0;
    while (i < reward.RuneCounts.size() && std::tie(reward.RuneRarities[i], reward.RuneQualities[i], reward.RuneSets[i], reward.RuneStats[i]) !=
                                               std::tie(rune.Rarity, rune.Quality, rune.Set, stat)) i++;
    if (i < reward.RuneCounts.size()) {
        reward.RuneCounts[i]++;
        return;
    }
    reward.RuneCounts.push_back(1);
    reward.RuneRarities.push_back(rune.Rarity);
    reward.RuneQualities.push_back(rune.Quality);
    reward.RuneSets.push_back(rune.Set);
    reward.RuneStats.push_back(stat);
}

RewardData VoucherRewardData(const Voucher& voucher, const QorConfig& conf) {
    auto content = ReadVoucher(voucher, conf);
    RewardData reward;
    reward.HeroIds = std::move(content.Heroes);
    reward.Items = std::move(content.Items);
    reward.HeroPieceRewards = std::move(content.HeroPieces);
    for (auto& [stone, count] : content.RuneStones) reward.RuneStones[stone] += count;
    for (auto& [key, count] : content.PortalKeys) reward.PortalKeys[key] += count;
    for (auto& rune : content.Runes) AddRune(reward, rune);
    reward.Gems = voucher.Gems, reward.Gold = voucher.Gold, reward.Energy = voucher.Energy;
    reward.GuildBossEnergy = voucher.ChaosEnergy, reward.PvPEnergy = voucher.PvpEnergy;
    reward.LootTickets = voucher.LootTickets, reward.RareSummons = voucher.RareSummons, reward.HonorSummons = voucher.HonorSummons;
    reward.RuneShards = voucher.RuneShards, reward.SoulShards = voucher.SoulShards;
    reward.PvPPoints = voucher.PvpPoints, reward.GuildPoints = voucher.GuildPoints, reward.MazePoints = voucher.MazePoints;
    reward.EvolveCurrency = voucher.EvolveCurrency, reward.PremiumEvolveCurrency = voucher.PremiumEvolveCurrency;
    reward.DynamicEventPoints = voucher.DynamicEventPoints;
    for (auto [type, counts] : {std::pair(ScrollType::Skill, &voucher.SkillScrolls), {ScrollType::Royal, &voucher.RoyalScrolls},
                                {ScrollType::Divine, &voucher.DivineScrolls}, {ScrollType::Combo, &voucher.ComboScrolls}})
        for (size_t i = 0; i < counts->size(); i++) {
            // Skipped counts still advance i, which keeps the element right: counts {0, 4} give a
            // single entry, with the element of index 1 and a count of 4.
            if ((*counts)[i] <= 0) continue;
            reward.ScrollTypes.push_back(type);
            reward.ScrollElements.push_back(Player::GetScrollElementFromIndex(int32_t(i)));
            reward.ScrollCounts.push_back((*counts)[i]);
        }
    return reward;
}

}
