/*
 * Turns the cards in hand into melee strength and carries out the melee attack. Plain strength
 * comes from base attack, the hand's total and the hero's current attack percentage; the combo and
 * element bonuses are each worked out from that plain value and added. MeleeAttack takes the sum
 * once, boosts it for each monster and sends a blow to each. NewBlow fills in what the hero brings
 * to a blow and serves special abilities as well.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/battle/trait_effects.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

// --- strength from the hand ---

bool BattleHero::CanMeleeAttack(const BattleState& state, const Hand& hand) const {
    // A hand above the limit rules out attacking, just as being frozen or stunned does, and plain
    // strength then comes out as 0.
    return LacksAll(state.GetActorStatus(Id), ActorStatus::Frozen | ActorStatus::Stunned) && state.GetHeroCanAct(Id) && hand.BestValue() <= Hand::Limit;
}

bool BattleHero::CanDoAreaAttack(const Hand& hand) const {
    return hand.BestValue() <= Hand::Limit && hand.GetElementCount(HeroData.Elements) >= battle.Conf.globals->ElementCardsForAreaAttack;
}

// A total of 15 gives 15 * 5 + 100 = 175 percent; from 20 on it stays at 200.
int32_t BattleHero::GetManaMultiplier(int32_t handTotal) { return std::min(handTotal * 5 + 100, 200); }

int32_t BattleHero::GetPlainMeleeAttackStrength(const BattleState& state, const Hand& hand) const {
    if (!CanMeleeAttack(state, hand)) return 0;
    int32_t strength = CeilPercentage(Base.Attack, GetManaMultiplier(hand.BestValue()));
    // Only a hand of exactly the limit is multiplied, and before the attack percentage is applied.
    if (hand.BestValue() == Hand::Limit) strength *= battle.Conf.globals->SuperchargeMultiplier;
    return StrengthOfBattle(CeilPercentage(strength, GetPercentage(Stat::Attack, hand, {state, battle.Events.LiveState, state}).Now));
}

static int32_t MultiplierFor(const std::vector<int32_t>& percentages, int32_t cards) {
    return AtOrLast(percentages, cards, 100);
}

int32_t BattleHero::GetMeleeComboMultiplier(const Hand& hand) const {
    // For a hero who can't attack the answer is 100, which makes the bonus 0.
    return CanMeleeAttack(hand) ? MultiplierFor(battle.Conf.globals->ComboMultipliers, hand.ComboCount()) : 100;
}

int32_t BattleHero::GetMeleeElementMultiplier(const Hand& hand) const {
    return CanMeleeAttack(hand) ? MultiplierFor(battle.Conf.globals->ElementMultipliers, hand.GetElementCount(HeroData.Elements)) : 100;
}

// Only the part on top: 200 at 150 percent gives 100.
static int32_t Bonus(int32_t strength, int32_t multiplier) { return CeilPercentage(strength, multiplier) - strength; }

int32_t BattleHero::GetMeleeAttackStrength(const BattleState& state, const Hand& hand) const {
    int32_t plain = hand.CardCount() > 0 ? GetPlainMeleeAttackStrength(state, hand) : 0;
    // The bonuses are added, not multiplied together: plain 200 with 150 and 120 percent gives 200
    // + 100 + 40 = 340, not 360.
    return plain + Bonus(plain, MultiplierFor(battle.Conf.globals->ComboMultipliers, hand.ComboCount())) +
           Bonus(plain, MultiplierFor(battle.Conf.globals->ElementMultipliers, hand.GetElementCount(HeroData.Elements)));
}

int32_t BattleHero::GetShownStrength(const Hand& hand) const {
    // The empty id stands for no particular monster, so this can differ from the strength of a
    // real blow.
    return BoostStrength(State(), {}, GetMeleeAttackStrength(hand), HeroData.Elements);
}

int32_t BattleHero::GetPlainMeleeAttackStrength(const Hand& hand) const { return GetPlainMeleeAttackStrength(State(), hand); }
int32_t BattleHero::GetMeleeComboBonus(const Hand& hand) const { return Bonus(GetPlainMeleeAttackStrength(hand), GetMeleeComboMultiplier(hand)); }
int32_t BattleHero::GetMeleeElementBonus(const Hand& hand) const { return Bonus(GetPlainMeleeAttackStrength(hand), GetMeleeElementMultiplier(hand)); }

// --- the attack ---

std::shared_ptr<UseMeleeEvent> BattleHero::MeleeAttack(const Hand& hand, BattleMonster& target, StandBlows& blows) {
    auto& state = State();
    // Taken once before the first blow, so that all targets are struck from the same base.
    int32_t strength = GetMeleeAttackStrength(hand);
    bool area = CanDoAreaAttack(hand);
    std::vector<BattleMonster*> targets = {&target};                        // first, then the others in their order
    if (area)
        for (auto* monster : battle.Room()->LiveMonsterObjects())
            if (monster != &target) targets.push_back(monster);
    // An area attack skips a chosen target that is already dead, but only if others remain; the
    // list is never left empty.
    if (area && !target.IsAlive() && targets.size() > 1) targets.erase(targets.begin());

    auto melee = About<UseMeleeEvent>(Id);
    int32_t total = 0;
    for (auto* monster : targets) {
        Blow blow = NewBlow(*monster, BoostStrength(state, monster->Id, strength, HeroData.Elements), hand);
        // All blows of the attack share this record, which belongs to the caller.
        blow.Blows = &blows;
        blow.IsCovered = std::ranges::count(blows.ShieldedMonsters, monster->Id) > 0;
        // An area attack can't be dodged, nor can a frozen or stunned monster dodge.
        blow.AllowDodge = !area && LacksAll(state.GetActorStatus(monster->Id), ActorStatus::Frozen | ActorStatus::Stunned);
        auto damaged = monster->ReceiveBlow(blow);
        total += damaged->TotalDamage;
        auto attack = About<MeleeAttackEvent>(Id);
        attack->MonsterId = monster->Id;
        attack->WasDodged = damaged->WasDodged;
        melee->MeleeAttackEvents.push_back(std::move(attack));
        melee->MonsterDamagedEvents.push_back(std::move(damaged));
    }
    // One draw for the whole attack, and none if the party has fallen or the hero has no leech.
    // The heal is a share of the total over all targets.
    if (int32_t leech = state.GetCombinedHealth() > 0 ? Leech() : 0; leech > 0 && random.Next().WithPercentage(leech))
        if (int32_t amount = CeilPercentage(total, battle.LeechStatHealPercentagePlayer); amount > 0)
            melee->LeechHealEvent = battle.HealHero(Id, amount, true, true);
    Inactivate();
    return melee;
}

// With everything that the hero brings into each of his blows.
Blow BattleHero::NewBlow(const BattleMonster& target, int32_t strength, const Hand& hand) const {
    // Leaves the switches for dodging, criticals, cover and the like as Blow has them by default;
    // callers set what they need afterwards.
    auto traits = target.MonsterData->Traits;
    auto block = ApplyTraitsToDamage(battle.Conf, HeroData, strength, traits, State().GetMonsterElements(target.Id));
    Blow blow;
    blow.BlockedTraits = TestTraitImmunity(battle.Conf, HeroData.Traits, traits);
    // A single blocked trait takes away the whole strength, while the healing on the next line is
    // kept.
    blow.Strength = blow.BlockedTraits == Traits::None ? block.Damage : 0;
    blow.HealAmount = battle.ApplyRec(GetRecovery(hand), block.Heal);
    blow.ArmorPenetration = Base.ArmorPenetration;
    blow.CriticalChance = CriticalChance();
    blow.CriticalMult = CriticalDamage();
    blow.Accuracy = Accuracy();
    blow.DestroyChance = Destroy();
    blow.Effectiveness = battle.GetHeroAttackEffectiveness(Id, target.Id);
    blow.Element = HeroData.Elements;
    blow.HeroTraits = HeroData.Traits;
    blow.HeroStars = HeroData.Stars;
    blow.AffectingElements = block.AffectingElements;
    return blow;
}

}
