/*
 * Fills reward bundles from four configuration tables and picks the one content that stands for a
 * whole bundle. Fields that the row types name alike are read by shared templates, and each
 * constructor maps the rest by hand. GetFirstRewardStar and GetFirstRewardCount then look for the
 * first content present, beginning with the table of plain amounts. Both must test the kinds they
 * share in the same order, or the stars would belong to one content and the count to another.
 */
#include "engine/config/reward_data.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/unit_flags.h"
#include "protocol/config.h"

namespace Qor::Engine {

// --- parts of rewards ---

HeroPieceRewardData HeroPieceRewardData::ParseFromSheetValue(std::string_view piece, int32_t count, int32_t maxCount) {
    // The words are tried before the hero's id, so an id must not begin with one of them: the
    // number expected after it would be missing and the parse would throw. "fire4" becomes
    // RandomElement with Fire and 4 stars. A text without such a word is taken as an id; Type
    // stays Hero and Stars stays 1, since the hero's real stars are in the configuration. Only in
    // that case is HeroDataId set, which GetFirstRewardStar relies on.
    HeroPieceRewardData data;
    data.RawPieceString = piece;
    data.Count = count;
    data.MaxCount = maxCount;
    if (auto stars = TryReadStars(piece, "random")) {
        data.Type = HeroPieceType::Random;
        data.Stars = *stars;
    } else if (auto any = TryReadElementStars(piece)) {
        data.Type = HeroPieceType::RandomElement;
        data.Element = any->Element;
        data.Stars = any->Stars;
    } else if (auto stars = TryReadStars(piece, "universal")) {
        data.Type = HeroPieceType::Universal;
        data.Stars = *stars;
    } else
        data.HeroDataId = Engine::HeroDataId(piece);
    return data;
}

// MaxCount is not part of the text: fire4 with 10 to 20 pieces gives "fire4_10".
std::string HeroPieceRewardData::PieceString() const { return Format("{0}_{1}", RawPieceString, Count); }

// With allowMaxCount, "fire4_10_20" gives a Count of 10 and a MaxCount of 20; without it the third
// part is ignored. Bad entries are skipped, so the result can be shorter than the input and
// positions need not match.
HeroPieceRewards ParseHeroPieceRewards(const std::vector<std::string>& texts, bool allowMaxCount) {
    HeroPieceRewards rewards;
    for (const std::string& text : texts) {
        auto parts = Split(text, '_');
        if (parts.size() < 2) {
            EngineLog.Warning("Invalid HeroPiece string '{0}'", text);
            continue;
        }
        auto count = TryParseNumber<int32_t>(parts[1]);
        if (!count) {
            EngineLog.Warning("Invalid HeroPiece count '{0}' in {1}", parts[1], text);
            continue;
        }
        // A third part that is no number gives no warning: MaxCount becomes 0, which means a fixed
        // amount.
        auto maxCount = allowMaxCount && parts.size() > 2 ? TryParseNumber<int32_t>(parts[2]) : std::nullopt;
        rewards.push_back(
            std::make_shared<HeroPieceRewardData>(HeroPieceRewardData::ParseFromSheetValue(parts[0], *count, maxCount.value_or(0))));
    }
    return rewards;
}

// Differs from ParseHeroPieceRewards in that warnings carry the record's name and a maximum is
// never read.
HeroPieceRewards ReadHeroPieces(std::string_view record, const std::vector<std::string>& texts) {
    HeroPieceRewards rewards;
    for (auto [piece, count] : ReadCountedTexts(record, "HeroPiece", texts))
        rewards.push_back(std::make_shared<HeroPieceRewardData>(HeroPieceRewardData::ParseFromSheetValue(piece, count)));
    return rewards;
}

// Scroll texts say "earth" for Nature, where hero pieces say "nature". Dark is the fallback for
// words not listed, so no word is rejected.
static Elements ScrollElement(std::string_view word) {
    if (word == "fire") return Elements::Fire;
    if (word == "earth") return Elements::Nature;
    if (word == "water") return Elements::Water;
    if (word == "light") return Elements::Light;
    return Elements::Dark;
}

// The range is checked before the cast, so that 0 to 4 become the type of that number; 7 or a text
// that is no number gives Skill.
static ScrollType ScrollTypeOf(std::string_view number) {
    auto type = TryParseNumber<int32_t>(number);
    return type && *type >= 0 && *type <= 4 ? ScrollType(*type) : ScrollType::Skill;
}

// "fire_2" gives the type numbered 2 and Fire. A text without an underscore keeps the defaults,
// Skill and Fire, and only the count is taken.
ScrollRewardData::ScrollRewardData(std::string_view text, int32_t count) : Count(count) {
    auto parts = Split(text, '_');
    if (parts.size() < 2) return;
    Type = ScrollTypeOf(parts[1]);
    Element = ScrollElement(parts[0]);
}

std::string RewardChestData::ToString() const {
    auto joined = [](auto& chances) {
        std::string text;
        for (auto chance : chances) text += Format(", {0}", chance);
        return text;
    };
    return Format("[RewardChestData: MimicChance = {0}, ItemCountChances = {1}, GIRChances = {2}]", MimicChance, joined(ItemCountChances),
                  joined(GIRChances));
}

// --- bundles from the rows of four tables, which call most things the same ---

template<class Row>
static void ReadMaterials(RewardData& reward, const Row& row) {
    // Counts are joined by position with their rarities or types, so each list is copied whole and
    // in the row's order.
    Read(reward.RuneShards, row.RuneShards);
    Read(reward.SoulShards, row.SoulShards);
    Read(reward.RuneCounts, row.RuneCounts);
    Read(reward.RuneRarities, row.RuneRarities);
    Read(reward.ScrollTypes, row.ScrollTypes);
    Read(reward.ScrollCounts, row.ScrollCounts);
}

// Achievements do not come through here, because their row names these fields differently, such as
// GoldReward.
template<class Row>
static void ReadCurrencies(RewardData& reward, const Row& row) {
    Read(reward.Gold, row.Gold);
    Read(reward.Gems, row.Gems);
    Read(reward.Honor, row.Honor);
    Read(reward.HonorSummons, row.HonorSummons);
    Read(reward.RareSummons, row.RareSummons);
    Read(reward.Energy, row.Energy);
}

// What rewards and achievements give besides.
template<class Row>
static void ReadExtras(RewardData& reward, const Row& row, std::string_view record) {
    Read(reward.LootTickets, row.LootTickets);
    Read(reward.MazePoints, row.MazePoints);
    Read(reward.RuneQualities, row.RuneQualities);
    Read(reward.RuneSets, row.RuneSets);
    // A key given twice or without an amount throws, which ends the building of the whole reward:
    // two symbols with the counts {5} fail at the second.
    reward.RuneSymbols = ReadAmounts<RuneSetStat>(row.RuneSymbols, row.RuneSymbolCounts);
    reward.RuneEssences = ReadAmounts<RuneEssence>(row.RuneEssences, row.RuneEssenceCounts);
    Read(reward.Elements, row.Elements);
    // Unlike the amounts above, a bad hero piece costs only itself; the record's name serves its
    // warning.
    reward.HeroPieceRewards = ReadHeroPieces(record, row.HeroPieces);
}

// The tiers of guild bosses and PvP seasons.
template<class Row>
static void ReadTier(RewardData& reward, const Row& row) {
    // Reads just what both tier tables share. Their constructors add the energy that each has of
    // its own, and other fields keep their defaults.
    ReadCurrencies(reward, row);
    ReadMaterials(reward, row);
    Read(reward.HeroIds, row.HeroIds);
    Read(reward.Star3ExpMaterials, row.Star3ExpMaterials);
    Read(reward.Star4ExpMaterials, row.Star4ExpMaterials);
    Read(reward.Star5ExpMaterials, row.Star5ExpMaterials);
    Read(reward.Star4EvolveMaterials, row.Star4EvolveMaterials);
    Read(reward.Star5EvolveMaterials, row.Star5EvolveMaterials);
    Read(reward.ChestId, row.ChestId);
}

RewardData::RewardData(const Pb::Config::RewardData& row) : RewardId(row.Id) {
    ReadCurrencies(*this, row);
    ReadMaterials(*this, row);
    ReadExtras(*this, row, "RewardData");
    Read(Experience, row.Experience);
    // From here on several fields have another name in the row: Keys, Heroes and ChestDataId.
    Read(GrandChestKeys, row.Keys);
    Read(HeroIds, row.Heroes);
    Read(GuildBossEnergy, row.GuildBossEnergy);
    Read(PvPEnergy, row.PvpEnergy);
    Read(Items, row.Items);
    Read(PvPPoints, row.PvpPoints);
    Read(GuildPoints, row.GuildPoints);
    Read(ChestId, row.ChestDataId);
}

// ReadRow fills the achievement's own fields, and the calls after it fill the inherited reward.
// RewardId stays empty, as the achievement is known by its Id.
AchievementData::AchievementData(const Pb::Config::AchievementData& row) {
    ReadRow(row);
    ReadMaterials(*this, row);
    ReadExtras(*this, row, "AchievementData");
    Read(Gold, row.GoldReward);
    Read(Gems, row.GemReward);
    Read(Experience, row.ExperienceReward);
    Read(Honor, row.HonorReward);
    Read(HonorSummons, row.SummonReward);
    Read(RareSummons, row.RareSummonReward);
    Read(GrandChestKeys, row.KeyReward);
    // The row has one hero as text. An empty text must leave the list empty, or an empty id would
    // count as a hero when the first content is sought.
    if (!row.HeroReward.Get().empty()) HeroIds = {HeroDataId(row.HeroReward)};
    Read(Energy, row.EnergyReward);
    Read(GuildBossEnergy, row.GuildBossEnergyReward);
    Read(PvPEnergy, row.PvpEnergyReward);
    Read(PvPPoints, row.PvpPointReward);
}

GuildBossRewardData::GuildBossRewardData(const Pb::Config::GuildBossRewardData& row) : Id(row.Id) {
    ReadTier(*this, row);
    Read(GuildBossEnergy, row.GuildBossEnergy);
    Read(RuneQualities, row.RuneQualities);
}

PvPRewardData::PvPRewardData(const Pb::Config::PvPRewardData& row) : Id(row.Id) {
    ReadTier(*this, row);
    Read(PvPEnergy, row.PvpEnergy);
}

// --- what stands for a whole bundle: its first content ---

namespace {

// A plain amount of RewardData, named by a member pointer so that one loop can test them all.
// Stars holds only while Limits is null.
struct Amount {
    int32_t RewardData::*Count;
    int32_t Stars;
    std::vector<int32_t> Globals::*Limits = nullptr; // the stars grow with the amount
};

// The order is the priority: a bundle of 50 gold and 10 gems is shown as gold, with 1 star. Moving
// a line changes which content stands for mixed bundles. The 0 stars of the shards are never used,
// since their limits decide.
constexpr Amount amounts[] = {
    {&RewardData::Gold, 1},
    {&RewardData::Gems, 3},
    {&RewardData::Honor, 1},
    {&RewardData::Energy, 1},
    {&RewardData::GuildBossEnergy, 1},
    {&RewardData::PvPEnergy, 1},
    {&RewardData::PvPPoints, 1},
    {&RewardData::GuildPoints, 1},
    {&RewardData::MazePoints, 1},
    {&RewardData::Experience, 1},
    {&RewardData::GrandChestKeys, 2},
    {&RewardData::RuneShards, 0, &Globals::RuneShardRarityLimits},
    {&RewardData::SoulShards, 0, &Globals::SoulShardRarityLimits},
    {&RewardData::HonorSummons, 2},
    {&RewardData::RareSummons, 3},
    {&RewardData::Star3ExpMaterials, 3},
    {&RewardData::Star4ExpMaterials, 4},
    {&RewardData::Star5ExpMaterials, 5},
    {&RewardData::Star4EvolveMaterials, 4},
    {&RewardData::Star5EvolveMaterials, 5},
    {&RewardData::LootTickets, 3},
};

// Amounts of 0 and less count as absent. The result points into the constant table, so it stays
// valid after the reward is gone.
const Amount* FirstAmount(const RewardData& reward) {
    for (const Amount& amount : amounts)
        if (reward.*amount.Count > 0) return &amount;
    return nullptr;
}

}

// The place of the first limit above the amount, or the number of limits when there is none. With
// rising limits this is how many the amount has reached, an equal one included: for {10, 50, 100},
// 9 gives 0, 50 gives 2 and 100 gives 3.
int32_t RewardData::LimitStar(int32_t amount, const std::vector<int32_t>& limits) {
    return int32_t(std::find_if(limits.begin(), limits.end(), [=](int32_t limit) { return limit > amount; }) - limits.begin());
}

int32_t RewardData::GetFirstRewardStar(const QorConfig& conf) const {
    const Globals& globals = *conf.globals;
    if (auto first = FirstAmount(*this)) return first->Limits ? LimitStar(this->*first->Count, globals.*first->Limits) : first->Stars;
    if (!HeroIds.empty()) return conf.heroes.At(HeroIds.front()).Stars;
    if (!HeroPieceRewards.empty()) {
        auto& piece = *HeroPieceRewards.front();
        // Pieces of one hero take the stars of that hero; random and universal ones carry their
        // own.
        return piece.HeroDataId.IsEmpty() ? piece.Stars : conf.heroes.At(piece.HeroDataId).Stars;
    }
    if (!Items.empty()) return conf.items.At(Items.front()).Stars;
    // The count shows that scrolls are given, but the rarity comes from the list of types. If that
    // is empty, at(0) throws std::out_of_range; the runes below do the same.
    if (!ScrollCounts.empty()) return int32_t(ScrollRarity(ScrollTypes.at(0)));
    if (!RuneCounts.empty()) return int32_t(RuneRarities.at(0));
    if (!RuneStones.Empty()) return RuneStones.begin()->first == RuneStone::Spiritual ? 6 : 5;
    // Only the first essence is weighed, by its amount and not by its kind; symbols follow the
    // same way with their own limits.
    if (!RuneEssences.Empty()) return LimitStar(RuneEssences.begin()->second, globals.RuneEssenceRarityLimits);
    if (!RuneSymbols.Empty()) return LimitStar(RuneSymbols.begin()->second, globals.RuneSymbolRarityLimits);
    if (!PortalKeys.Empty()) return 5;
    // Event points alone give 3 stars; a bundle with none of the contents tested here gets 1.
    return DynamicEventPoints.empty() ? 1 : 3;
}

// Heroes and items are counted by their entries, since each id stands for one: three items give 3.
// Lists with amounts give that of the first entry, not the sum: scroll counts {5, 2} give 5.
int32_t RewardData::GetFirstRewardCount() const {
    if (auto first = FirstAmount(*this)) return this->*first->Count;
    if (!HeroIds.empty()) return int32_t(HeroIds.size());
    if (!HeroPieceRewards.empty()) return HeroPieceRewards.front()->Count;
    if (!Items.empty()) return int32_t(Items.size());
    if (!ScrollCounts.empty()) return ScrollCounts.front();
    if (!RuneCounts.empty()) return RuneCounts.front();
    if (!RuneStones.Empty()) return RuneStones.begin()->second;
    if (!RuneEssences.Empty()) return RuneEssences.begin()->second;
    if (!RuneSymbols.Empty()) return RuneSymbols.begin()->second;
    if (!PortalKeys.Empty()) return PortalKeys.begin()->second;
    // These two currencies are not in the table of amounts, so they speak for a bundle only when
    // nothing above is present.
    if (EvolveCurrency > 0) return EvolveCurrency;
    if (PremiumEvolveCurrency > 0) return PremiumEvolveCurrency;
    // The number of entries, not of points; an empty bundle ends here with 0.
    return int32_t(DynamicEventPoints.size());
}

}
