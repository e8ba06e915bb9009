/*
 * Turns a configured reward into gifts to the player, and picks the heroes that serve as material
 * for others. ClaimRewards goes through the amounts one after another, hands scrolls and runes to
 * helpers that walk parallel lists, and opens the reward's chest last. The Econ of the claim is
 * passed along to most gifts to say where they came from. The two material lookups are independent
 * of claiming: they read fixed tables through MaterialOf and change nothing.
 */
#include "engine/rules/chests/reward_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"

#include <algorithm>

namespace Qor::Engine {

// What a list says at a position, or the default, with a warning, where it is shorter than the counts that it belongs to.
template<class T>
static T AtOr(const std::vector<T>& list, size_t index, T byDefault, std::string_view warning, const Econ& econ) {
    // The lists are parallel: position i of the counts belongs to position i of the types,
    // rarities or qualities. A list that is too short costs the player nothing, since the gift is
    // still made with the default.
    if (index < list.size()) return list[index];
    EngineLog.Warning(warning, econ.Source, econ.Action, econ.Target, econ.Category);
    return byDefault;
}

void RewardEngine::GiveScrolls(const RewardData& reward, const std::vector<Elements>& elements, const Econ& econ) {
    for (size_t i = 0; i < reward.ScrollCounts.size(); i++) {
        auto type =
            AtOr(reward.ScrollTypes, i, ScrollType::Skill,
                 "RewardData contains more ScrollCounts than ScrollTypes! Defaulting to Skill Scroll... econSource: {0}, econAction: {1}, "
                 "econTarget: {2}, econTargetCategory: {3}",
                 econ);
        // The elements are dealt out in turn over the positions, not over the single scrolls. With
        // Water and Dark and three counts, the stacks become Water, Dark and Water. The empty case
        // is caught first, because the remainder by a size of 0 is undefined.
        auto element = elements.empty() ? Elements::Fire : elements[i % elements.size()];
        player.GiveScroll(type, element, reward.ScrollCounts[i], econ);
    }
}

void RewardEngine::GiveRunes(const RewardData& reward, const Econ& econ) {
    for (size_t i = 0; i < reward.RuneCounts.size(); i++) {
        auto rarity =
            AtOr(reward.RuneRarities, i, RuneRarity::Epic,
                 "RewardData {0} contains more RuneCounts than RuneRarities! Defaulting to Epic... econSource: {0}, econAction: {1}, "
                 "econTarget: {2}, econTargetCategory: {3}",
                 econ);
        auto quality =
            AtOr(reward.RuneQualities, i, RuneQuality::Normal,
                 "RewardData {0} contains more RuneCounts than RuneQualities! Defaulting to Normal... econSource: {0}, econAction: {1}, "
                 "econTarget: {2}, econTargetCategory: {3}",
                 econ);
        // Runes are built one by one, so that each is an object of its own and a missing set is
        // picked anew for each. A count of 3 without a set can give three different sets, while a
        // count of 0 or less gives nothing.
        for (int32_t made = 0; made < reward.RuneCounts[i]; made++) {
            // A position past the end of RuneSets and a set that the configuration lacks are
            // treated alike: both fall back to a random available set, without a warning. The
            // random source is asked just in that case.
            bool hasSet = i < reward.RuneSets.size() && conf.runeSets.Contains(reward.RuneSets[i]);
            auto set = hasSet ? reward.RuneSets[i] : metagame.Random.Next().PickOne(conf.globals->AvailableRuneSets);
            player.GiveRune(std::make_shared<Rune>(metagame, rarity, quality, set), econ);
        }
    }
}

// Amounts of zero or less are skipped, so a reward needs to fill in no more than what it gives.
// Nothing is rolled back or sent to the server here; the gifts change the player directly.
ClaimRewardResult RewardEngine::ClaimRewards(const RewardData& reward, const Claim& claim) {
    auto& econ = claim.Econ;
    if (reward.Gold > 0) player.GiveGold(reward.Gold, econ);
    if (reward.Gems > 0) player.GiveFreeGems(reward.Gems, econ);
    if (reward.Honor > 0) player.GiveHonor(reward.Honor, econ);
    if (reward.Experience > 0) {
        // Experience can lift the player by several levels at once, and the callback gets their
        // number in a single call.
        int32_t levels = player.GiveExperience(reward.Experience, econ.Source, econ.Action);
        if (levels > 0) callbacks.TriggerLevelUp(player, levels);
    }
    if (reward.Energy > 0) player.GiveEnergy(reward.Energy, true, econ);
    if (reward.GuildBossEnergy > 0) player.GiveGuildBossEnergy(reward.GuildBossEnergy, true);
    if (reward.PvPEnergy > 0) player.GivePvPEnergy(reward.PvPEnergy, true);
    if (reward.GuildPoints > 0) player.GiveGuildPoints(reward.GuildPoints, econ);
    if (reward.PvPPoints > 0) player.GivePvpPoints(reward.PvPPoints, econ);
    if (reward.MazePoints > 0) player.GiveMazePoints(reward.MazePoints, econ);
    if (reward.LootTickets > 0) {
        EngineLog.Debug("Loot Tickets: {0}", reward.LootTickets);
        player.GiveLootTickets(reward.LootTickets, econ);
    }
    if (reward.GrandChestKeys > 0) player.GiveGrandChestKey(reward.GrandChestKeys, econ);
    // Elements given by the claim take the place of the reward's own list entirely; the two are
    // never mixed.
    GiveScrolls(reward, claim.ScrollElements.empty() ? reward.Elements : claim.ScrollElements, econ);
    GiveRunes(reward, econ);
    for (auto& [symbol, count] : reward.RuneSymbols)
        if (count > 0) player.GiveRuneSymbols(symbol, count, econ);
    for (auto& [essence, count] : reward.RuneEssences)
        if (count > 0) player.GiveRuneEssence(essence, count, econ);
    if (reward.RuneShards > 0) player.GiveRuneShards(RuneShardType::Rune, reward.RuneShards, econ);
    if (reward.SoulShards > 0) player.GiveRuneShards(RuneShardType::Soul, reward.SoulShards, econ);
    if (reward.HonorSummons > 0) player.GiveFreeSummon(reward.HonorSummons, econ);
    if (reward.RareSummons > 0) player.GiveFreeRareSummon(reward.RareSummons, econ);
    for (auto& piece : reward.HeroPieceRewards) player.GiveHeroPiece(*piece, econ);
    // Each entry gives one hero, so an id that is listed twice is rewarded twice.
    for (auto& hero : reward.HeroIds) metagame.HeroEngine->RewardHero(hero, 1, claim.HeroSource, econ);

    std::shared_ptr<OpenRewardChestEvent> opened;                           // null without a chest, or with one of an unknown kind
    if (!reward.ChestId.IsEmpty()) opened = metagame.InventoryEngine->OpenRewardChest(reward.ChestId, callbacks.CurrentScreen(), 2);
    // Written even when no chest was opened, so that the caller's pointer can't keep an event from
    // an earlier claim. A chest of an unknown kind also leaves null here and gives a plain
    // Success.
    if (claim.ChestEvent) *claim.ChestEvent = opened;
    return opened ? ClaimRewardResult::SuccessChest : ClaimRewardResult::Success;
}

// --- heroes that are material for others ---

namespace {
// One row of a material table: the hero ids for an element, by the rarity asked for. The views
// point at string literals, which live as long as the program.
struct Materials {
    Elements Element;
    std::string_view UpToRare, Epic, Legendary;
};
}

static HeroDataId MaterialOf(const Materials (&table)[5], Rarity rarity, Elements element) {
    auto* row = std::ranges::find(table, element, &Materials::Element);
    // An element without a row falls back to the first one, which is Fire in both tables.
    auto& found = row == std::end(table) ? table[0] : *row;
    // Deity shares the Legendary column, and whatever is neither of these nor Epic uses UpToRare.
    // For GetExpMaterialId, Deity and Water lead to "hero10", and Epic and Dark to "hero3".
    if (rarity == Rarity::Legendary || rarity == Rarity::Deity) return HeroDataId(found.Legendary);
    return HeroDataId(rarity == Rarity::Epic ? found.Epic : found.UpToRare);
}

HeroDataId RewardEngine::GetExpMaterialId(Rarity rarity, Elements element) const {
    static constexpr Materials materials[] = {{Elements::Fire, "hero5", "hero6", "hero7"},
                                              {Elements::Water, "hero8", "hero9", "hero10"},
                                              {Elements::Nature, "hero11", "hero12", "hero13"},
                                              {Elements::Light, "hero14", "hero15", "hero16"},
                                              {Elements::Dark, "hero2", "hero3", "hero4"}};
    return MaterialOf(materials, rarity, element);
}

HeroDataId RewardEngine::GetEvolveMaterialId(Rarity rarity, Elements element) const {
    static constexpr Materials materials[] = {{Elements::Fire, "hero49", "hero54", "hero262"},
                                              {Elements::Water, "hero50", "hero55", "hero263"},
                                              {Elements::Nature, "hero51", "hero56", "hero264"},
                                              {Elements::Light, "hero52", "hero57", "hero265"},
                                              {Elements::Dark, "hero53", "hero58", "hero266"}};
    return MaterialOf(materials, rarity, element);
}

}
