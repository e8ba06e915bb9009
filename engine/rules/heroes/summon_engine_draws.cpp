/*
 * Draws the heroes of a summon and gives them to the player. SummonHeroes makes one Call for the
 * whole summon and runs SummonOne for each hero, which tries a highlighted hero first and
 * otherwise rolls for a pool and a hero in it; GrantHero then rewards the hero and adds it to the
 * Call. The player's summon counters go up after every hero, and the next draw reads them for its
 * noise and its karma, so the draws must run one after the other. A successful event is kept until
 * the server answers, a failed one is posted at once.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/offer_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/summon_engine.h"

#include <algorithm>
#include <numeric>

// Each hero of a summon has a noise of its own, from the number of those that came before, and each roll a child of that.
namespace Qor::Engine {

// What holds for all draws of a summon, and the heroes that they have given.
struct SummonEngine::Call {
    // This and Econ are references to things owned elsewhere, so a Call must not outlive the
    // SummonHeroes that made it.
    const SummonData& Summon;
    // Shares ownership, so the draws keep the same highlighted summon even if the engine's current
    // one is replaced.
    std::shared_ptr<const HighlightedSummonData> Highlighted; // null when there is none
    const Engine::Econ& Econ;
    int64_t Time;
    bool IsRareSummon;
    // In order of drawing. The last draw of a bundle looks through it to see whether a better hero
    // has come already.
    std::vector<HeroId> Heroes;

    // The highlighted summon has chances of its own, if it wants to.
    const std::vector<int32_t>& FormChances() const {
        // These chances are looked up by stars, with the chance for one star first, while
        // PoolChances goes by the position of the pool.
        return Highlighted && !Highlighted->FormChances.empty() ? Highlighted->FormChances : Summon.HighlightFormChances;
    }
    const std::vector<int32_t>& PoolChances() const {
        return Highlighted && !Highlighted->PoolChances.empty() ? Highlighted->PoolChances : Summon.PoolChances;
    }
};

struct SummonEngine::Highlight {
    HeroDataId FirstForm; // empty when the roll missed
    // Goes into the log text: the id of the server's highlighted summon, or a fixed text for the
    // player's own highlight.
    std::string Source;
};

bool SummonEngine::SummonHeroes(const SummonDataId& id, int32_t amount, const Econ& econ, int64_t time, bool isRareSummon) {
    std::vector<HeroId> heroes;
    std::string outcome;
    if (auto* summon = conf.summon.Find(id)) {
        Call call{*summon, isRareSummon ? currentHighlightedSummon : nullptr, econ, time, isRareSummon, {}};
        auto& bundleChances = summon->BundlePoolChances;
        // The guarantee needs a bundle pool and a chance above 0 in total; without them the last
        // hero is an ordinary draw.
        bool hasGuarantee =
            amount >= 10 && !summon->BundlePools.empty() && std::accumulate(bundleChances.begin(), bundleChances.end(), 0) >= 1;
        auto isCommon = [&](auto& hero) { return metagame.HeroEngine->GetHero(hero).HeroData().Stars < 4; };
        for (int32_t i = 0; i < amount; i++) {
            callbacks.Metrics().TrackActivity("summon", "summon_" + econ.Target);
            // The last draw comes from the bundle pools if all heroes before it have fewer than 4
            // stars. With ten heroes, nine of 3 stars make the tenth a bundle draw, while a single
            // one of 4 stars among them leaves it ordinary. Highlighted heroes count here too.
            outcome = SummonOne(call, hasGuarantee && i == amount - 1 && std::ranges::all_of(call.Heroes, isCommon));
            EngineLog.Debug("{0}", outcome);
        }
        heroes = std::move(call.Heroes);
    } else {
        EngineLog.Warning("Couldn't find summon data for id {0}", id);
    }
    auto summoned = std::make_shared<SummonEvent>();
    // One hero is enough for success. An unknown summon or an amount of 0 leaves the list empty
    // and ends as a failure.
    summoned->Success = !heroes.empty();
    // Holds what the last draw said, just as HeroId below is the last hero; the full list is in
    // HeroIds.
    summoned->Reason = outcome;
    if (summoned->Success) summoned->HeroId = heroes.back();
    summoned->HeroIds = std::move(heroes);
    if (summoned->Success)
        eventWaitingForServer = summoned;
    else
        Post(summoned); // no request, so no answer
    return summoned->Success;
}

std::string SummonEngine::SummonOne(Call& call, bool isBundleDraw) {
    auto& summon = call.Summon;
    auto poolCount = int32_t(summon.Pools.size());
    // The count is part of the name, so it must go up after each hero, or the next one would be
    // drawn from the same noise.
    auto noise = metagame.NewPlayerNoise()[Format("summon.{0}.{1}", summon.Id, player.GetSummonCount(summon.Id))];
    // A bundle draw skips the highlight, so that the hero really comes from a bundle pool. A
    // missed roll, or a hero that the configuration doesn't have, leads on to the pools.
    if (auto highlight = isBundleDraw ? Highlight() : DrawHighlight(call, noise); conf.HeroExists(highlight.FirstForm)) {
        auto kind = GetRandomHighlightHero(noise[Format("h2.{0}", call.Time)], highlight.FirstForm, call.FormChances());
        GrantHero(call, kind, noise);
        // No pool is passed, since a highlighted hero comes from none.
        player.IncrementSummonCount(summon.Id, poolCount);
        return Format("Successful summon hero '{1}' aka '{2}' from pool '{0}'", highlight.Source, kind, conf.heroes.At(kind).Name());
    }

    int32_t drawn = noise["pool"].GetBucket(1000, call.PoolChances());
    // An index beyond the pools falls back to the first one: with four pools, 4 becomes 0.
    if (drawn >= poolCount) drawn = 0;
    // Karma can only raise an ordinary draw. A bundle draw leaves it out because its pool is
    // chosen anew below.
    int32_t pool = isBundleDraw ? drawn : PoolWithKarma(summon, drawn);
    bool isKarmaDraw = pool != drawn;
    // The first pool goes before the roll and karma, but the index stays as it was and is the one
    // counted at the end.
    auto poolId = player.IsFirstSummon(summon.Id) ? summon.FirstPool : summon.Pools.at(size_t(pool));
    if (isBundleDraw) {
        auto bundle = size_t(noise["bundlepool"].GetBucket(1000, summon.BundlePoolChances));
        poolId = summon.BundlePools.at(bundle < summon.BundlePools.size() ? bundle : 0);
        // The counters go by position in Pools, so the bundle pool is looked up there. One that
        // isn't in that list is counted as pool 0.
        auto place = std::ranges::find(summon.Pools, poolId);
        pool = place == summon.Pools.end() ? 0 : int32_t(place - summon.Pools.begin());
    }
    auto* data = conf.summonPools.Find(poolId);
    // Leaves before anything is granted or counted, so SummonHeroes finds no new hero in the Call.
    if (!data || data->HeroIds.empty()) return Format("Failed to find summon pool with Id '{0}'", poolId);
    auto& kind = noise["hero"].PickOne(data->HeroIds);
    GrantHero(call, kind, noise);
    // Has to come after the choice of the pool, which still asks whether this is the first summon.
    player.SetSummoned(summon.Id);
    player.IncrementSummonCount(summon.Id, poolCount, pool);
    return Format("Successful summon hero '{1}' aka '{2}' from pool '{0}'! Bundle: {3} - Karma: {4}", poolId, kind,
                  conf.heroes.At(kind).Name(), isBundleDraw, isKarmaDraw);
}

// A pool is due when none of its rank or above was drawn for as many times as its limit says.
int32_t SummonEngine::PoolWithKarma(const SummonData& summon, int32_t pool) const {
    auto& limits = summon.KarmaLimits;
    // Starts above the drawn pool, so karma never makes a draw worse. If several pools are due,
    // the lowest of them is taken.
    for (int32_t better = pool + 1; better < int32_t(std::min(summon.Pools.size(), limits.size())); better++) {
        int32_t limit = limits[size_t(better)];
        // The draw at hand is counted as well: with a limit of 10, a count of 9 makes the pool due
        // and a count of 8 doesn't. A limit of 0 switches karma off for that pool.
        if (limit > 0 && player.GetSummonPoolKarmaCount(summon.Id, better) + 1 >= limit) return better;
    }
    return pool;
}

// --- highlighted heroes: the server's for everybody, or else one that each player has for a day ---

SummonEngine::Highlight SummonEngine::DrawHighlight(const Call& call, const QorNoise& draw) {
    auto noise = draw["h1"];
    // A highlighted summon with a chance takes the place of the player's own highlight altogether:
    // when its roll misses, the other isn't tried. Chances are out of 1000, so 50 means 5 percent.
    if (call.Highlighted && call.Highlighted->Chance >= 1) {
        auto& heroes = call.Highlighted->HeroIds;
        if (heroes.empty() || !noise.WithChanceOf(call.Highlighted->Chance, 1000)) return {};
        return {heroes.at(size_t(noise.Between(0, int32_t(heroes.size())))), call.Highlighted->Id};
    }
    if (call.Summon.HighlightHeroChance < 1 || !noise.WithChanceOf(call.Summon.HighlightHeroChance, 1000)) return {};
    // A player without a highlight gets one on the spot. If the list has no heroes it stays empty,
    // and SummonOne goes on to the pools.
    if (player.GetCurrentSummonHighlightFirstFormId().IsEmpty()) SelectRandomSummonHighlightId(call.Time, call.Summon.HighlightHeroIds);
    return {player.GetCurrentSummonHighlightFirstFormId(), "Highlighted Hero"};
}

HeroDataId SummonEngine::GetRandomHighlightHero(const QorNoise& noise, const HeroDataId& firstForm,
                                                const std::vector<int32_t>& formChances) const {
    auto forms = metagame.HeroEngine->GetHeroNextForms(firstForm);
    std::vector<int32_t> weights;
    for (auto& form : forms) {
        auto stars = size_t(conf.heroes.At(form).Stars);
        // The chance for a number of stars stands one place lower, so 3 stars read formChances[2].
        // Forms beyond the list get weight 0 but keep their place, because the bucket drawn is
        // used as index into forms.
        weights.push_back(stars >= 1 && stars <= formChances.size() ? formChances[stars - 1] : 0);
    }
    int32_t sum = std::accumulate(weights.begin(), weights.end(), 0);
    // Rolling over the sum lets the weights have any total: 70, 25 and 5 make a roll over 100, in
    // which the first form has 70 percent. If no form has a weight, the first form is given.
    return sum > 0 ? forms.at(size_t(noise.GetBucket(sum, weights))) : firstForm;
}

void SummonEngine::SelectRandomSummonHighlightId(int64_t time) {
    if (auto* summon = conf.summon.Find(conf.globals->HardSummonId)) SelectRandomSummonHighlightId(time, summon->HighlightHeroIds);
}

void SummonEngine::SelectRandomSummonHighlightId(int64_t time, std::vector<HeroDataId> heroes) {
    // Takes out the current highlight so that the new one is different. If nothing else is in the
    // list, the current one stays. The list is a copy, so the configuration isn't touched.
    std::erase(heroes, player.GetCurrentSummonHighlightFirstFormId());
    if (heroes.empty()) return;
    player.SetCurrentSummonHighlightId(metagame.NewPlayerNoise()[Format("summon_hl.{0}", time)].PickOne(heroes));
    EngineLog.Debug("New summon highlight {0}, previous {1}", player.GetCurrentSummonHighlightFirstFormId(),
                    player.GetPreviousSummonHighlightId());
}

// --- the hero ---

// Rare summons give heroes of higher levels: first a block of levels is drawn, then the place in it.
int32_t SummonEngine::LevelOfRareSummon(int32_t stars, const QorNoise& noise) const {
    // The first four blocks are ten levels apart and the later ones twenty, which is why the place
    // in the block is drawn with other ratios from the fifth on.
    static constexpr int32_t firstLevels[] = {1, 11, 21, 31, 41, 61, 81};
    auto& globals = *conf.globals;
    // Any number of stars other than 4, 5 or 6 uses the ranges for three stars.
    auto& blocks = stars == 4   ? globals.FourStarRareSummonLevelRange
                   : stars == 5 ? globals.FiveStarRareSummonLevelRange
                   : stars == 6 ? globals.SixStarRareSummonLevelRange
                                : globals.ThreeStarRareSummonLevelRange;
    auto block = size_t(noise["stars"].GetBucket(1000, blocks));
    if (block >= std::size(firstLevels)) block = 0;
    auto& ratios = block < 4 ? globals.FirstTierLevelRatio : globals.SecondTierLevelRatio;
    // The bucket is added to the first level of the block: block 2 with bucket 4 gives 21 + 4 =
    // 25, block 4 with bucket 15 gives 41 + 15 = 56.
    return firstLevels[block] + noise["lvl_range"].GetBucket(1000, ratios);
}

void SummonEngine::GrantHero(Call& call, const HeroDataId& id, const QorNoise& noise) {
    auto& kind = conf.heroes.At(id);
    auto& econ = call.Econ;
    // Other summons give heroes of level 1 without a roll. The list gets the id of the new hero,
    // not that of its kind.
    call.Heroes.push_back(
        metagame.HeroEngine->RewardHero(id, call.IsRareSummon ? LevelOfRareSummon(kind.Stars, noise) : 1, HeroSource::Summon, econ));
    auto progress = [&](const std::string& family) { metagame.AchievementEngine->ProgressAllValid(family, 1, econ.Source, econ.Action); };
    // Every hero counts for the general achievement and for the one of its stars; a hero of 4
    // stars moves Recruiter and 4Recruiter.
    progress("Recruiter");
    progress(Format("{0}Recruiter", kind.Stars));
    // Both flags must be tested first, since the branch after it would also take such a hero. One
    // that is only an experience monster gets no further progress.
    if (kind.IsEvolveMaterial && kind.IsExpMonster)
        progress(Format("{0}GhostRecruiter", kind.Stars));
    else if (kind.IsEvolveMaterial)
        progress(Format(kind.CustomSellTrackId.IsEmpty() ? "{0}EvoRecruiter" : "{0}GoldRecruiter", kind.Stars));
}

}
