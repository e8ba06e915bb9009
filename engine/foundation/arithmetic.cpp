/*
 * Computes values by level and the damage of a blow against defence and shield. The functions keep
 * no state, and each mixes integers with single precision and its own rounding, so reordering a
 * formula can change a result by one.
 */
#include "engine/foundation/arithmetic.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Qor::Engine {

int32_t CalculateLeveledValue(int32_t maxValue, int32_t minValue, int32_t level, int32_t maxLevel) {
    // A single level leaves nothing to grow over, and the division below would be by zero.
    if (maxLevel < 2) return maxValue;
    // From 10 to 20 over 4 levels, level 2 has a progress of 1/3; the growth of 3.33 rounds up to
    // 4 and gives 14.
    float progress = float(std::clamp(level, 1, maxLevel) - 1) / float(maxLevel - 1);
    float growth = float(maxValue - minValue) * progress;                   // in single precision, as the server rounds it
    return minValue + int32_t(std::ceil(growth));
}

float GetEffectivenessMultiplier(AttackEffectiveness effectiveness) {
    switch (effectiveness) {
    case AttackEffectiveness::Neutral: return 1;
    case AttackEffectiveness::Good: return 1.35f;
    case AttackEffectiveness::Bad: return 0.65f;
    }
    throw std::invalid_argument("wha..");
}

int32_t GetDamage(int32_t strength, AttackEffectiveness effectiveness) {
    return int32_t(std::nearbyint(float(strength) * GetEffectivenessMultiplier(effectiveness)));
}

int32_t ApplyMonsterDefence(int32_t strength, int32_t defence, int32_t armorPenetration) {
    // The pierced part is cut to a whole number: defence 15 at 50 percent gives 7, so strength 20
    // deals 20 - 15 + 7 = 12.
    auto pierced = int32_t(float(defence) * (float(armorPenetration) / 100));
    return std::max(1, strength - defence + pierced);
}

ShieldedDamage ApplyMonsterShield(int32_t damage, int32_t shield, bool overflow) {
    if (shield < 1) return {damage, 0};
    int32_t newShield = std::max(0, shield - std::max(0, damage));
    // A blow of 30 on a shield of 20 leaves no shield and passes 10; one of 10 leaves 10 and
    // passes nothing.
    int32_t passed = std::max(0, damage - shield + newShield);
    return {overflow ? passed : 0, newShield};
}

}
