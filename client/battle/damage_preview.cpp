#include "client/battle/damage_preview.h"

#include "client/battle/battle_monster.h"
#include "client/battle/monster_field.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/trait_effects.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

namespace Qor::Client {

using namespace Engine;

DamagePreview::DamagePreview(BattleClient& battle) : BattlePart(battle) {}
DamagePreview::~DamagePreview() = default;

void DamagePreview::Show(std::shared_ptr<const BattleState> state, const BattleMonsterId& monster) {
    if (!state || state->GetRoomIndex() != rules.State().GetRoomIndex()) return;
    Reset();
    auto target = monster.IsEmpty() ? LikelyTarget(*state) : monster;
    if (!target.IsEmpty()) Show(*state, target, Predict(*state, target));
}

// Who taunts, else the first who can be seen.
BattleMonsterId DamagePreview::LikelyTarget(const BattleState& state) const {
    BattleMonsterId first, seen;
    for (auto& id : rules.AllMonsters()) {
        if (!state.HasMonsterSpawned(id) || state.GetMonsterHealth(id) < 1) continue;
        auto statuses = state.GetActorStatus(id);
        if (first.IsEmpty()) first = id;
        if (HasAny(statuses, ActorStatus::Hidden)) continue;
        if (HasAny(statuses, ActorStatus::Taunting)) return id;
        if (seen.IsEmpty()) seen = id;
    }
    return seen.IsEmpty() ? first : seen;
}

// --- what the rules would do ----------------------------------------------------------------------------------------------

DamagePreview::Damage DamagePreview::Predict(const BattleState& state, const BattleMonsterId& monster) const {
    Damage damage;
    damage.PvpShield = state.GetMonsterPvpShield(monster);
    damage.Shield = state.GetMonsterShield(monster);
    if (auto* target = rules.GetMonster(monster))
        for (auto& hero : rules.Heroes())
            if (state.GetHeroCanAct(hero)) AddBlow(state, hero, *target, damage);
    return damage;
}

void DamagePreview::AddBlow(const BattleState& state, const BattleHeroId& id, const Engine::BattleMonster& target, Damage& damage) const {
    auto& hero = rules.GetHero(id);
    auto& hand = battle.Shown.Hand;
    auto& data = *target.MonsterData;
    auto block = ApplyTraitsToDamage(rules.Conf, hero.HeroData, hero.BoostStrength(state, target.Id, hero.GetMeleeAttackStrength(hand), hero.Elements()),
                                     data.Traits, state.GetMonsterElements(target.Id));
    int32_t strength = TestTraitImmunity(rules.Conf, hero.HeroData.Traits, data.Traits) == Traits::None ? block.Damage : 0;
    strength = CeilPercentage(strength, std::max(0, 100 - state.GetActorStatusValue(target.Id, ActorStatus::Protected)));
    if (state.GetMonsterPvpShield(target.Id) >= 1) {
        damage.PvpShield = std::max(0, damage.PvpShield - strength);        // it takes every blow whole
        strength = 0;
    }
    auto [unshielded, shield] = ApplyMonsterShield(strength, damage.Shield, true);
    damage.Shield = shield;
    strength = GetDamage(unshielded, rules.GetHeroAttackEffectiveness(id, target.Id));

    float armor = 1;
    for (Traits trait : Enumerate(data.Traits)) armor *= rules.Conf.traits.At(trait).ArmorBonus;
    int32_t defence = int32_t(armor * float(target.Defence()));
    bool takesNone = HasAny(state.GetActorStatus(target.Id), ActorStatus::DivineShield);
    auto passes = [&](int32_t amount) {
        int32_t passed = rules.ApplyMonsterDefence(amount, defence, hero.Base.ArmorPenetration);
        return takesNone ? 0 : target.ApplyReceivedDamageReduction(passed, hero.HeroData.Elements);
    };
    auto effects = rules.ApplyTraits(strength, data.Traits, hero.HeroData.Traits, hero.HeroData.Stars);
    int32_t main = std::max(0, strength - effects.Blocked), total = main, passed = main > 0 ? passes(main) : 0;
    for (auto& extra : effects.Damages) {
        total += extra.Damage;
        passed += passes(extra.Damage);
    }
    bool lives = state.GetMonsterHealth(target.Id) - damage.Passed >= 1;    // the dead heal no more
    int32_t heal = lives ? rules.ApplyRec(hero.GetRecovery(hand), block.Heal) : 0;
    damage.Total += total - heal;
    damage.Passed += passed - heal;
}

// --- how it is seen -------------------------------------------------------------------------------------------------------

static void PreviewShield(ShieldBar& bar, int32_t before, int32_t after, int32_t most) {
    if (before < 1 || most < 1) bar.SetFillAmount(0);
    else if (after >= before) bar.SetFillAmount(ShieldBar::RatioOf(before, most));
    else bar.Preview(ShieldBar::RatioOf(after, most), ShieldBar::RatioOf(before, most));
}

void DamagePreview::Show(const BattleState& state, const BattleMonsterId& id, const Damage& damage) const {
    auto& monster = battle.Monster(id);
    if (monster.Id() != id) return;
    int32_t health = state.GetMonsterHealth(id), left = health - damage.Passed;
    auto most = float(state.GetMonsterMaxHealth(id));
    auto& bar = monster.Health();
    bar.SetSubBarFill(Remains, float(health - damage.Total), most);
    bar.SetSubBarFill(Loss, float(health), most);
    bool defends = damage.Passed < damage.Total && left >= 1;
    if (defends) bar.SetSubBarFill(Held, float(left), most);
    else bar.HideSubBar(Held);
    monster.DefenceBar().SetTrigger(defends ? "Show" : "Hide");
    bar.Owner().GetOrAdd<Platform::Animator>().SetBool("Dies", left < 1);
    if (rules.IsPvPDungeon()) PreviewShield(monster.PvpShield(), state.GetMonsterPvpShield(id), damage.PvpShield, state.GetMonsterMaxPvpShield(id));
    PreviewShield(monster.Shield(), state.GetMonsterShield(id), damage.Shield, state.GetMonsterMaxShield(id));
}

void DamagePreview::Reset() {
    for (auto& id : battle.MonsterField->Ids()) Reset(id);
}

void DamagePreview::Reset(const BattleMonsterId& id) {
    auto& monster = battle.Monster(id);
    if (monster.Id() != id) return;
    monster.Health().HideSubBars(false);
    monster.DefenceBar().SetTrigger("Hide");
    monster.Health().Owner().GetOrAdd<Platform::Animator>().SetBool("Dies", false);
    monster.HideShieldPreview();
}

}
