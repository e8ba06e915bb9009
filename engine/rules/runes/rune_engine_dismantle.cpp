/*
 * Turns runes into gold, shards, essences and symbols, at once or after the player has confirmed.
 * DismantleRunes first collects the runes, then has Dismantle pay out and remove them one by one
 * while a RuneYield adds up what they gave. That sum fills the caller's reward and the event,
 * while the server request carries only the rune ids. A single equipped rune takes a detour: a
 * warning is posted, and its callback unequips the rune and starts again.
 */
#include "core/log.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// What dismantled runes have given.
struct RuneEngine::RuneYield {
    int32_t Gold = 0;
    RuneShards Shards;
    OrderedMap<RuneEssence, int32_t> Essences;
    OrderedMap<RuneSetStat, int32_t> Symbols;
};

// --- questions before it is done ---

bool RuneEngine::TryDismantleRunes(const std::vector<RuneId>& runes, Dismantling how) {
    // The caller may leave the reward out, so a local one takes its place and the code below can
    // write without checking. It is cleared before the empty test, so no earlier result survives a
    // call that does nothing.
    RewardData unseen;
    auto& reward = how.Reward ? *how.Reward : unseen;
    reward = RewardData();
    if (runes.empty()) return false;
    if (!how.RequireConfirmation) return DismantleRunes(runes, true, how.SendEvents, reward);
    // True means here only that the question was posted. The caller's reward stays empty, because
    // the callback fills one of its own.
    AskToDismantle(runes);
    return true;
}

void RuneEngine::AskToDismantle(const std::vector<RuneId>& runes) {
    auto question = Info(runes.size() > 1 ? "Rune.MultiDisenchant" : "Rune.Disenchant");
    question->RuneIds = runes;
    // The ids are captured by value, since the callback may run long after the caller's vector is
    // gone.
    question->Calls.push_back([this, runes] {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::dismantle_runes);
        RewardData reward;
        DismantleRunes(runes, true, true, reward);
    });
    Post(question);
}

void RuneEngine::AskToUnequipAndDismantle(const Rune& rune) {
    auto warning = Info("Rune_DestroyAttachedWarning");
    // Ids are kept instead of the rune reference, which need not outlive this call.
    warning->Calls.push_back([this, id = rune.Id(), hero = rune.EquippedHeroId()] {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::dismantle_equipped_runes);
        RewardData reward;
        // The rune has to be unequipped first: DismantleRunes answers a single equipped rune with
        // this same warning. If unequipping fails, nothing is dismantled.
        if (metagame.InventoryEngine->UnequipRune(id, hero, false, false)) DismantleRunes({id}, true, true, reward);
    });
    Post(warning);
}

// --- doing it ---

static int32_t DrawUpTo(const QorNoise& noise, int32_t min, int32_t max) { return noise.Between(min, max + 1); }

// Pays the player and adds the same amounts to the yield, so the two must be changed together. The
// draws are keyed by the rune's id and a name for each kind of gain.
void RuneEngine::Dismantle(const Rune& rune, bool alone, RuneYield& yield) {
    auto& rarity = rune.RuneRarityGlobals();
    auto& quality = rune.RuneQualityGlobals();
    auto& essences = rune.RuneSet().DismantleEssences;
    auto noise = metagame.NewPlayerNoise()[rune.Id()];
    Econ econ{TrackingSource::rune_menu, "dismantle", Currency::OneRune(rune).Name, TargetCategory::rune};

    int32_t shards = DrawUpTo(noise["dismantle_shards"], rarity.MinDisenchantShardGain, rarity.MaxDisenchantShardGain);
    player.GiveRuneShards(rarity.DisenchantShardType, shards, econ);
    if (rarity.DisenchantShardType != RuneShardType::None) yield.Shards = yield.Shards + RuneShards(rarity.DisenchantShardType, shards);

    // Essence i belongs to chance i and to the drop entries 2i and 2i + 1, so for i = 1 the count
    // lies between entries 2 and 3. The shorter of the two lists ends the loop.
    for (int32_t i = 0; i < int32_t(std::min(essences.size(), quality.EssenceChances.size())); i++) {
        if (!noise["dismantle_essence_chance"][i].WithPercentage(quality.EssenceChances[size_t(i)])) continue;
        auto& drops = quality.EssenceDrops;
        int32_t count = DrawUpTo(noise["dismantle_essence_count"][i], drops.at(size_t(2 * i)), drops.at(size_t(2 * i + 1)));
        // A passed chance can still draw a count of zero, which must not leave an empty entry in
        // the yield.
        if (count < 1) continue;
        player.GiveRuneEssence(essences[size_t(i)], count, econ);
        yield.Essences[essences[size_t(i)]] += count;
    }

    int32_t symbols = DrawUpTo(noise["dismantle_symbols"], quality.SymbolDrops.at(0), quality.SymbolDrops.at(1));
    // A rune dismantled alone reports its symbols even when there are none. In a batch a zero is
    // left out.
    if (alone || symbols > 0) {
        player.GiveRuneSymbols(rune.RuneSetStat, symbols, econ);
        yield.Symbols[rune.RuneSetStat] += symbols;
    }
    player.GiveGold(rarity.DisenchantGoldGain, econ);
    yield.Gold += rarity.DisenchantGoldGain;
    // The caller's shared pointer keeps the rune alive after this, as its id is still needed for
    // the request.
    player.RemoveRune(rune, econ);
}

bool RuneEngine::DismantleRunes(const std::vector<RuneId>& ids, bool sendServer, bool sendEvents, RewardData& reward) {
    bool alone = ids.size() == 1;
    std::vector<std::shared_ptr<Rune>> runes;
    for (auto& id : ids) {
        // All ids are looked up before anything is given, so an unknown one aborts with the player
        // unchanged.
        auto rune = player.GetCollectedRune(id);
        if (!rune) {
            if (!alone) EngineLog.Error("Tried to dismantle non-existing rune {0}, aborting", id);
            return false;
        }
        if (rune->IsEquipped() && alone) {
            // Tells the caller that the reward holds nothing yet, although the call returns true.
            reward.Valid = false;
            AskToUnequipAndDismantle(*rune);
            return true;
        }
        // In a batch equipped runes are passed over and repeated ids count once: A, A, B with B
        // equipped dismantles only A.
        if (!rune->IsEquipped() && std::ranges::find(runes, rune) == runes.end()) runes.push_back(rune);
    }

    // Has to be taken before the first gift, because SendChange gets it as the state from which
    // the change began.
    auto before = sendServer ? player.StateBefore() : std::nullopt;
    RuneYield yield;
    for (auto& rune : runes) Dismantle(*rune, alone, yield);
    reward.Gold += yield.Gold;
    reward.RuneShards += yield.Shards.RuneShardCount;
    reward.SoulShards += yield.Shards.SoulShardCount;
    // Copied, not moved, because the event below takes the maps over.
    reward.RuneEssences = yield.Essences;
    reward.RuneSymbols = yield.Symbols;
    if (sendServer) {
        Pb::Messages::C2S_RuneDisenchant request;
        for (auto& rune : runes) request.Runes.push_back(rune->Id().StringValue());
        SendChange(std::move(before), std::move(request));
        metagame.AchievementEngine->ProgressAllValid("Dismantler", int32_t(runes.size()), TrackingSource::rune_menu, "dismantle");
    }
    if (sendEvents) {
        auto event = std::make_shared<DisenchantRuneEvent>();
        event->Success = true;
        event->Multi = !alone;
        event->RuneShardCount = yield.Shards.RuneShardCount;
        event->SoulShardCount = yield.Shards.SoulShardCount;
        event->SymbolCounts = std::move(yield.Symbols);
        event->EssenceCounts = std::move(yield.Essences);
        Post(event);
    }
    return true;
}

}
