/*
 * Fills records for monsters, monster pools, maze multipliers, defence and decks from
 * configuration rows, and picks the element a monster has at its current health.
 */
#include "engine/config/monster_data.h"

#include "protocol/config.h"

#include <algorithm>

namespace Qor::Engine {

MonsterData::MonsterData(const Pb::Config::MonsterData& row) {
    ReadRow(row);
    // Comes after ReadRow, which fills Id.
    NameKey = Format("monster.{0}.name", Id);
}

Engine::Elements MonsterData::GetElementsForHealth(int32_t health, int32_t maxHealth) const {
    if (Elements.empty()) return Engine::Elements::None;
    int32_t count = int32_t(Elements.size());
    // Counts the whole health shares still left, in 64 bits so that the product cannot overflow.
    // Of three elements, health 50 of 100 gives passed 1 and index 1; full health gives index -1,
    // clamped to 0; no health gives the last, as does a maxHealth of 0.
    int32_t passed = maxHealth > 0 ? int32_t(int64_t(health) * count / maxHealth) : 0;
    return Elements[size_t(std::clamp(count - passed - 1, 0, count - 1))];
}

MonsterPoolData::MonsterPoolData(const Pb::Config::MonsterPoolData& row) { ReadRow(row); }

static std::vector<float> Factors(const std::vector<int32_t>& percentages) {
    std::vector<float> factors;
    for (int32_t percentage : percentages) factors.push_back(float(percentage) / 100);
    return factors;
}

MazeMonsterMultiplierData::MazeMonsterMultiplierData(const Pb::Config::MazeMonsterMultiplierData& row)
    : SectionIndex(row.Section), HealthMultipliers(Factors(row.HealthMultipliers)),
      AreaStrengthMultipliers(Factors(row.AreaStrengthMultipliers)), DefenceMultipliers(Factors(row.DefenceMultipliers)),
      BossHealthMultipliers(Factors(row.BossHealthMultipliers)), BossAreaStrengthMultipliers(Factors(row.BossAreaStrengthMultipliers)),
      BossDefenceMultipliers(Factors(row.BossDefenceMultipliers)) {}

PlayerDefenceData::PlayerDefenceData(const Pb::Config::PlayerDefenceData& row) { ReadRow(row); }
DeckData::DeckData(const Pb::Config::DeckData& row) { ReadRow(row); }

}
