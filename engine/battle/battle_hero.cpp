/*
 * Builds a hero of the party from the player's hero and takes him through the start of a battle,
 * its turns and the pauses between rooms. The constructor copies stats and abilities,
 * ApplyInitialAwakenSkills raises Base and gathers energy, and PostInit turns that energy into the
 * tokens he enters with, so they have to run in this order. Later changes go as silently posted
 * events to battle.Events, and State() reads its LiveState.
 */
#include "engine/battle/battle_hero.h"

#include "engine/battle/battle_engine.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/player/hero.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

BattleHeroId BattleHero::GenId(const HeroId& hero) { return BattleHeroId("bh" + hero.StringValue()); }

// --- what the hero brings along ---

static LeveledAbility SpecialAbilityOf(const Hero& hero, const QorConfig& conf) {
    auto id = hero.AbilityId();
    auto* data = conf.abilities.Find(id);
    // Without data the ability stays empty; its requirement of 0 then caps the tokens in PostInit
    // at 0.
    if (!data) return {};
    return {id, data, hero.AbilityLevel(), hero.GetAbilityTokenRequirement(),
            hero.GetAbilityDamagePct(), hero.GetAbilityHeal(), hero.GetAbilityShieldPct()};
}

static LeveledAbility ComboAbilityOf(const Hero& hero, const QorConfig& conf) {
    auto id = hero.GetComboAbilityId();
    auto* data = conf.abilities.Find(id);
    if (!data) return {};
    return {id, data, hero.ComboAbilityLevel(), hero.GetComboAbilityTokenRequirement(),
            hero.GetComboAbilityDamagePct(), hero.GetComboAbilityHeal(), hero.GetComboAbilityShieldPct()};
}

static BaseStats StatsOf(const Hero& hero) {
    return {.Health = hero.Health(), .Attack = hero.Attack(), .Defence = hero.Defence(), .Recovery = hero.Recovery(),
            .Dodge = hero.DodgeChance(), .Accuracy = hero.Accuracy(), .CriticalChance = hero.CriticalChance(),
            .CriticalDamage = hero.CriticalMult(), .Reflect = hero.ReflectChance(), .Destroy = hero.DestroyChance(), .Leech = hero.LeechChance(),
            .ArmorPenetration = hero.ArmorPenetration()};
}

BattleHero::BattleHero(BattleEngine& battle, const Hero& hero, const QorNoise& noise)
    : Id(GenId(hero.Id)), BaseHeroId(hero.Id), HeroData(hero.HeroData()), Level(hero.Level), Base(StatsOf(hero)),
      Ability(SpecialAbilityOf(hero, battle.Conf)), ComboAbility(ComboAbilityOf(hero, battle.Conf)), AwakenSkills(hero.GetAllAwakenSkillDatas()),
      battle(battle), levelValues(LevelValuesOf(hero)), random(noise) {
    auto* season = battle.IsPvPDungeon() ? battle.Setup.PvpSeasonData : nullptr;
    if (!season || !HasAny(season->BoostedTraits, HeroData.Traits)) return;
    // The percentage is taken of the level values but added to Base: with 100 at the level, 120 in
    // Base and a boost of 10 per cent, the result is 130, not 132.
    for (auto stat : {&BaseStats::Attack, &BaseStats::Defence, &BaseStats::Recovery, &BaseStats::Health})
        Base.*stat += CeilPercentage(levelValues.*stat, season->BoostPercentage);
}

const BattleState& BattleHero::State() const { return battle.Events.LiveState; }
Elements BattleHero::Elements() const { return HeroData.Elements; }
AttackType BattleHero::AttackType() const { return HeroData.AttackType; }

// --- skills that reach this hero ---

AwakenSkills BattleHero::AffectingPassiveAwakenSkills() const { return AffectingAwakenSkills(battle.HeroObjects(), const_cast<BattleHero&>(*this), false); }
AwakenSkills BattleHero::AffectingActiveAwakenSkills() const { return AffectingAwakenSkills(battle.HeroObjects(), const_cast<BattleHero&>(*this), true); }

void BattleHero::ApplyInitialAwakenSkills() {
    // The party's skills are looked up through HeroObjects, so the heroes have to be there first.
    // The stats go into Base for good, and a second call would add them and the energy again.
    auto awakening = InitialAwakening(AffectingPassiveAwakenSkills(), levelValues, random);
    Add(Base, awakening.Stats);
    AwakenInitialSkillEnergy += awakening.SkillEnergy;
}

int32_t BattleHero::GetMaxHealth() const {
    int32_t health = Base.Health;
    for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) {
        auto& skill = battle.GetSkill(id);
        // Both skills take their share of Base.Health, so they add up and don't compound: 1000
        // with two boosts of 10 per cent gives 1200, not 1210.
        if (skill.AppliesTo(HeroData.Elements, HeroData.Traits)) health += CeilPercentage(Base.Health, skill.HealthBoost);
    }
    return health;
}

void BattleHero::SetActiveLeaderSkill(const SkillDataId& skill, int32_t expiryTurn) {
    battle.Events.SilentPost(std::make_shared<BattleStateSetValueEvent>(Format("Actors={0}=LeaderSkill={1}", Id, skill), expiryTurn));
}

void BattleHero::SetActiveFriendSkill(const SkillDataId& skill, int32_t expiryTurn) {
    battle.Events.SilentPost(std::make_shared<BattleStateSetValueEvent>(Format("Actors={0}=FriendSkill={1}", Id, skill), expiryTurn));
}

// --- entering the battle, turns, rooms ---

void BattleHero::PostInit() {
    if (postInited) return;
    auto& globals = *battle.Conf.globals;
    auto [percentage, flat] =
        battle.IsPvPDungeon()         ? std::pair(globals.PvpAttackingPartyInitialSkillTokensPct, globals.PvpAttackingPartyInitialSkillTokens)
        : battle.IsGuildBossDungeon() ? std::pair(globals.GuildBossInitialSkillTokensPct, globals.GuildBossInitialSkillTokens)
                                      : std::pair(globals.InitialSkillTokensPct, globals.InitialSkillTokens);
    auto tokensOf = [&](const LeveledAbility& ability) {
        // Awakened energy reaches just the abilities that may be charged; the tokens from the
        // globals go to both.
        int32_t tokens = MayBeCharged(ability.Data) ? AwakenInitialSkillEnergy : 0;
        // Rounded up and held to 100 per cent: 30 per cent of a requirement of 15 gives 5 tokens.
        // With an energy of 2 and 3 flat tokens he starts with 10.
        if (percentage > 0) tokens += CeilPercentage(ability.TokenRequirement, std::min(100, percentage));
        return std::min(tokens + std::max(0, flat), ability.TokenRequirement);
    };
    auto entered = About<BattleHeroEnteredEvent>(Id);
    entered->TokenCount = tokensOf(Ability);
    entered->ComboTokenCount = tokensOf(ComboAbility);
    battle.Events.SilentPost(std::move(entered));
    postInited = true;
}

void BattleHero::Activate() {
    auto event = About<HeroActivatedEvent>(Id);
    event->Active = true;
    battle.Events.SilentPost(std::move(event));
}

void BattleHero::Inactivate() { battle.Events.SilentPost(About<HeroDeactivatedEvent>(Id)); }
void BattleHero::BeforeTurn() { Inactivate(); }

std::shared_ptr<HeroHealedEvent> BattleHero::HealHeroBeforeRoom() {
    float factor = 1;
    for (Traits trait : Enumerate(HeroData.Traits)) factor *= battle.Conf.traits.At(trait).Recovery;
    // The factors of the traits multiply, so one trait with a recovery of 0 stops the healing
    // altogether.
    if (factor <= 0.001f) return nullptr;
    // The hand is empty, so no cards add to the recovery. Rounded up: 101 at a factor of 0.5 gives
    // 51.
    int32_t recovery = int32_t(std::ceil(factor * float(GetRecovery(Hand()))));
    return battle.HealHero(Id, ApplyRecBetweenBattles(recovery, GetMaxHealth(), battle.Conf.recDatas), false, false);
}

BattleHero::TokensAdded BattleHero::GiveTokensBeforeRoom() {
    int32_t energy = 0;
    // Chance is asked last, so random is drawn on just for skills that could give energy; another
    // order would shift later results.
    for (auto& skill : AffectingPassiveAwakenSkills())
        if (skill->SkillEnergyType == AwakenSkillEnergyType::AfterRoom && skill->SkillEnergy > 0 && PassesChance(skill->Chance, random))
            energy += skill->SkillEnergy;
    return energy < 1 ? TokensAdded() : AddTokens(energy, true);
}

BattleHero::TokensAdded BattleHero::AddTokens(int32_t count, bool byOthers) {
    TokensAdded added;
    auto takes = [&](const LeveledAbility& ability) { return !byOthers || MayBeCharged(ability.Data); };
    // Each ability gets the full count, not a share of it. When AddToken returns null, nothing is
    // posted and the field stays null.
    if (takes(Ability) && (added.Tokens = AddToken(count))) battle.Events.SilentPost(added.Tokens);
    if (takes(ComboAbility) && (added.ComboTokens = AddComboToken(count))) battle.Events.SilentPost(added.ComboTokens);
    return added;
}

}
