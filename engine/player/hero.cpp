/*
 * Builds heroes for each way they can come about and answers what follows from their kind, level
 * and stars. Each factory goes through the constructor, which bounds the level by the config, and
 * then fills in what its source provides: a saved record, another player's data, or an alignment
 * drawn from noise. A hero keeps only ids and a pointer to the config, so its name, stars and
 * prices are looked up at each call and the config must outlive it. Experience counts from the
 * current level alone, and both levelling and fusion worth rely on that.
 */
#include "engine/player/hero.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/noise.h"
#include "engine/game/metagame.h"
#include "engine/player/rune.h"
#include "engine/player/rune_codec.h"
#include "protocol/game.h"

#include <cmath>

namespace Qor::Engine {

// Kept inside a function so that it is built at the first call and not during static
// initialisation.
static const HeroAlignmentDataId& OracleAlignment() {                       // for heroes that recover
    static const HeroAlignmentDataId oracle("ha5");
    return oracle;
}

Hero::Hero(const QorConfig& conf, const HeroId& id, const Engine::HeroDataId& kind, int32_t level)
    : Id(id), HeroDataId(kind), Level(1), conf(&conf) {
    // Done in the body because GetMaxLevel reads conf, which is declared after Level and so is not
    // yet set while Level is initialised. With a maximum of 40, a level of 0 becomes 1 and 55
    // becomes 40.
    Level = Clamp(level, 1, GetMaxLevel());
}

// --- new heroes ---

HeroId Hero::CreateId(int32_t runningId) { return HeroId(Format("ph{0}", runningId)); }

// The seed text joins both ids, so two heroes of one player, or equally numbered heroes of two
// players, start from different seeds.
QorNoise Hero::CreateNoise(const PlayerId& player, const HeroId& hero) { return QorNoise(Format("{0}.{1}", player, hero)); }

HeroAlignmentDataId Hero::PickAlignment(const Engine::HeroDataId& kind, const QorConfig& conf, const QorNoise& noise) {
    // With the switch off each hero gets the neutral alignment and the noise is not used.
    return conf.globals->RandomizeHeroAlignment ? PickRandomAlignment(kind, conf, noise) : NeutralAlignment;
}

HeroAlignmentDataId Hero::PickRandomAlignment(const Engine::HeroDataId& kind, const QorConfig& conf, const QorNoise& noise) {
    // A kind whose RecoveryMax is 0 would gain nothing from the oracle alignment, so that one is
    // left out of its candidates below.
    bool recovers = conf.heroes.At(kind).RecoveryMax >= 1;
    std::vector<HeroAlignmentDataId> candidates;
    for (auto& [id, alignment] : conf.heroAlignmentDatas)
        if (recovers || id != OracleAlignment()) candidates.push_back(id);
    return noise["alignment"].PickOne(candidates);
}

Hero Hero::CreatePlayerHero(const QorConfig& conf, const HeroId& id, const Engine::HeroDataId& kind, int32_t level, const QorNoise& noise) {
    Hero hero(conf, id, kind, level);
    hero.IsNew = true;
    hero.CanBeCollected = true;
    hero.AlignmentDataId = PickAlignment(kind, conf, noise);
    return hero;
}

// Takes over kind, level, experience and alignment under a new id. IsReward stays false, and the
// ability levels start at 1 again.
Hero Hero::CreatePlayerHero(const QorConfig& conf, const HeroId& id, const Hero& source) {
    Hero hero(conf, id, source.HeroDataId, source.Level);
    hero.IsNew = true;
    hero.CanBeCollected = true;
    hero.Experience = source.Experience;
    hero.AlignmentDataId = source.AlignmentDataId;
    return hero;
}

Hero Hero::LoadPlayerHero(const QorConfig& conf, const Pb::Game::CollectedHeroState& state) {
    // The kind has to be in place before the ability levels are set, since their setters look up
    // the kind's abilities to bound the level.
    Hero hero(conf, HeroId(state.HeroId.Get()), Engine::HeroDataId(state.BaseHeroId.Get()), state.Level);
    hero.Experience = state.Experience;
    hero.AlignmentDataId = HeroAlignmentDataId(state.AlignmentId.Get());
    hero.SetAbilityLevel(state.AbilityLevel);
    hero.SetComboAbilityLevel(state.ComboAbilityLevel);
    hero.IsNew = state.IsNew;
    hero.IsFavorite = state.IsFavorite;
    hero.CanBeCollected = true;
    hero.AwakenState = state.AwakenState;
    return hero;
}

Hero Hero::CreateRewardHero(const QorConfig& conf, const HeroId& id, const Engine::HeroDataId& kind, int32_t level, const QorNoise& noise) {
    Hero hero(conf, id, kind, level);
    hero.AlignmentDataId = PickAlignment(kind, conf, noise);
    // Unlike a player's hero, a reward is marked neither new nor collectable; those marks come
    // with CreatePlayerHero when it is claimed.
    hero.IsReward = true;
    return hero;
}

// Reads only id, kind, level and alignment from the record; experience stays 0 and the ability
// levels 1.
Hero Hero::LoadRewardHero(const QorConfig& conf, const Pb::Game::CollectedHeroState& state) {
    Hero hero(conf, HeroId(state.HeroId.Get()), Engine::HeroDataId(state.BaseHeroId.Get()), state.Level);
    hero.AlignmentDataId = HeroAlignmentDataId(state.AlignmentId.Get());
    hero.IsReward = true;
    return hero;
}

// --- heroes of other players ---

// What doesn't read is left out: somebody else's damaged rune is no reason to lose his hero.
static std::shared_ptr<Rune> LoadForeignRune(Metagame& metagame, const Hero& hero, int32_t number,
                                             const Pb::Game::RuneCompressedState& data) {
    RuneId id(Format("{0}_r{1}", hero.Id, number));
    try {
        auto state = RuneDecode(data);
        // Replaces whatever id the decoded state has, so the rune is known by its hero's unique id
        // and its number, ending in _r2 for the second.
        state.Id = id.StringValue();
        return std::make_shared<Rune>(metagame, state, &hero, false);
    } catch (const std::out_of_range& error) {
        // Only std::out_of_range counts as unreadable data; any other exception goes on to the
        // caller.
        EngineLog.Error("Couldn't read rune {0} of another player's hero: {1}", id, error.what());
        return nullptr;
    }
}

static Hero CreateForeignHero(Metagame& metagame, std::string_view idPrefix, const Pb::Game::PvPHero& data) {
    Hero hero(metagame.Conf, HeroId::CreateUnique(idPrefix), HeroDataId(data.DataId.Get()), data.Level);
    hero.AlignmentDataId = HeroAlignmentDataId(data.AlignmentId.Get());
    hero.SetAbilityLevel(data.AbilityLevel);
    hero.SetComboAbilityLevel(data.ComboAbilityLevel);
    hero.AwakenState = data.AwakenState;
    // Counts unreadable runes too, as it rises before each attempt: if the second of three fails,
    // the others are still _r1 and _r3. The slot comes from the rune itself and not from this
    // number, and of two runes for one slot the later stays.
    int32_t number = 0;
    for (auto& compressed : data.Runes)
        if (auto rune = LoadForeignRune(metagame, hero, ++number, *compressed)) hero.EquipRune(rune, rune->Slot);
    return hero;
}

Hero Hero::CreateFriendHero(Engine::Metagame& metagame, const Pb::Game::PvPHero& hero) {
    return CreateForeignHero(metagame, "friend_hero", hero);
}

Hero Hero::CreatePvPHero(Engine::Metagame& metagame, const Pb::Game::PvPHero& hero) {
    return CreateForeignHero(metagame, "pvp_hero", hero);
}

Hero Hero::CreatePvPHero(const QorConfig& conf, const Engine::HeroDataId& kind, int32_t level, int32_t abilityLevel,
                         int32_t comboAbilityLevel) {
    Hero hero(conf, HeroId::CreateUnique("pvp_hero"), kind, level);
    // The hero's own unique id is the seed, so two opponents of the same kind can differ in
    // alignment.
    hero.AlignmentDataId = PickAlignment(kind, conf, QorNoise(hero.Id.StringValue()));
    hero.SetAbilityLevel(abilityLevel);
    hero.SetComboAbilityLevel(comboAbilityLevel);
    return hero;
}

// --- what its kind says ---

const HeroData& Hero::HeroData() const { return conf->heroes.At(HeroDataId); }
std::string Hero::Name() const { return HeroData().Name(); }
std::string Hero::Description() const { return HeroData().Description(); }
Rarity Hero::Rarity() const { return Engine::Rarity(HeroData().Stars); }
Elements Hero::Elements() const { return HeroData().Elements; }
AttackType Hero::AttackType() const { return HeroData().AttackType; }
const HeroAlignmentData& Hero::AlignmentData() const {
    auto* alignment = conf->heroAlignmentDatas.Find(AlignmentDataId);
    // The neutral row must therefore be in the config, whatever else is.
    return alignment ? *alignment : conf->heroAlignmentDatas.At(NeutralAlignment);
}
const HeroLevelProgressionData& Hero::GetHeroLevelProgressionData(int32_t level) const { return conf->heroLevelProgression.At(level); }

// --- levels ---

int32_t Hero::GetMaxLevel() const { return conf->GetMaxLevelForHero(HeroDataId); }
// Star counts outside 1 to 6 have no maximum and give 0.
int32_t Hero::GetMaxLevel(int32_t stars) const { return stars >= 1 && stars <= 6 ? conf->GetMaxLevelForHero(stars) : 0; }
bool Hero::IsMaxLevel() const { return Level >= GetMaxLevel(); }

// Moves up one level at most. The row of the current level says what leaving it takes: with 100
// required and 250 held, the hero rises and keeps 150 towards the next. A hero at or above the
// given cap is left as it is.
bool Hero::TryGainLevel(int32_t currentMaxLevel) {
    if (Level >= currentMaxLevel) return false;
    int32_t left = Experience - CurrentHeroProgressionData().ExperienceRequired;
    if (left < 0) return false;
    Level++;
    Experience = Level < currentMaxLevel ? left : 0;                        // nothing is kept beyond the last level
    return true;
}

// Repeats until the cap or a lack of experience stops it. If levels 1 and 2 require 100 and 200, a
// hero of level 1 with 350 goes to 250, then to 50 at level 3, and 2 is returned.
int32_t Hero::TryGainLevels(int32_t currentMaxLevel) {
    int32_t gained = 0;
    while (TryGainLevel(currentMaxLevel)) gained++;
    return gained;
}

// The cap comes from the caller and may be lower than GetMaxLevel.
int32_t Hero::GiveExp(int32_t experience, int32_t currentMaxLevel) {
    Experience += experience;
    return TryGainLevels(currentMaxLevel);
}

// --- runes ---

void Hero::EquipRune(std::shared_ptr<Rune> rune, int32_t slot) { runes.at(size_t(slot)) = std::move(rune); }
void Hero::UnequipRune(int32_t slot) { runes.at(size_t(slot)) = nullptr; }

void Hero::UnequipRune(const RuneId& rune) {
    // Empty slots are null and must be passed over before the id is read. A rune that isn't worn
    // changes nothing.
    auto worn = std::ranges::find_if(runes, [&](auto& other) { return other && other->Id() == rune; });
    if (worn != runes.end()) *worn = nullptr;
}

std::shared_ptr<Rune> Hero::GetRuneInSlot(int32_t slot) const { return runes.at(size_t(slot)); }

// --- what it is worth ---

static int32_t ByStars(int32_t stars, const std::array<int32_t, 6>& columns) {
    return stars >= 1 && stars <= 6 ? columns[size_t(stars) - 1] : 0;
}

// The stars choose the column. The row is that of the hero's level, unless the kind names a custom
// track; then the level plays no part in the price.
int32_t Hero::SellPrice() const {
    auto& kind = HeroData();
    // Generic because the two tables have different row types with the same column names.
    auto price = [&](auto& track) {
        return ByStars(kind.Stars, {track.SellOneStar, track.SellTwoStar, track.SellThreeStar, track.SellFourStar, track.SellFiveStar,
                                    track.SellSixStar});
    };
    return kind.CustomSellTrackId.IsEmpty() ? price(conf->heroSellTracks.At(Level))
                                            : price(conf->heroCustomSellTracks.At(kind.CustomSellTrackId));
}

int32_t Hero::GetFusionExp() const {
    auto& kind = HeroData();
    // Only what was gathered since the last level counts here, as levelling takes its share off
    // Experience. An odd amount is rounded down: 101 gives 50.
    int32_t half = int32_t(std::floor(float(Experience) * 0.5f));
    auto& row = CurrentHeroProgressionData();
    // Experience monsters have columns of their own in the same level row.
    if (kind.IsExpMonster)
        return half + ByStars(kind.Stars, {row.ExpGiveExpOneStar, row.ExpGiveExpTwoStar, row.ExpGiveExpThreeStar, row.ExpGiveExpFourStar,
                                           row.ExpGiveExpFiveStar, row.ExpGiveExpSixStar});
    return half + ByStars(kind.Stars, {row.GiveExpOneStar, row.GiveExpTwoStar, row.GiveExpThreeStar, row.GiveExpFourStar,
                                       row.GiveExpFiveStar, row.GiveExpSixStar});
}

std::string Hero::ToString() const { return Format("[Hero: Id={0}, Name={1}]", Id, Name()); }

}
