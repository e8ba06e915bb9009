#pragma once

#include "engine/battle/battle_monster.h"
#include "engine/battle/units.h"

#include <string>
#include <vector>

namespace Qor::Engine {

// One use of a hero's special ability, or of a combo by several heroes.
class HeroCast {
public:
    HeroCast(BattleEngine& battle, BattleHero& hero, bool isCombo, std::vector<BattleHeroId> casters, Hand hand, BattleHero::Targets targets,
             const QorNoise& noise, RandomState& random);
    void Run();                                                             // posts what happens
private:
    // An ability may take statuses from one side and give them to the other, with what is left of them.
    struct Transfer {
        std::string Key;                                                    // for the chance, in place of each target's id
        StatusOverride ToHeroes, ToMonsters;
    };
    struct Masks { ActorStatus Add, Remove; };
    void PrepareTransfer();
    bool CheckCondition();                                                  // narrows the secondary targets
    std::vector<BattleMonster*> SecondaryMonsters() const;                  // that pass the condition now
    bool IsAffected(const std::string& target) const;

    void GiveTokensToAllies();
    int32_t DamageAmount() const;
    int32_t HealAmount() const;
    bool GivesShield() const;
    std::optional<int32_t> ShieldAmount() const;                            // none of an unknown kind
    template<class Amount>
    int32_t SumOverCasters(int32_t LeveledAbility::*percentage, Amount&& amount) const;
    void RechargeForKills(int32_t before);
    SharedList<HeroHealedEvent> Heal(int32_t amount);
    std::shared_ptr<PlayerShieldChangedEvent> ShieldParty(int32_t shield);
    void ChangeCards(SpellCastEvent& cast);
    void ChangeHeroStatuses(SpellCastEvent& cast);

    // --- on monsters (hero_cast_monsters.cpp) ---
    void InflictAbilityDamage(int32_t damage, SpellCastEvent& cast);
    void ChangeMonsterStatuses(BattleMonster& monster, SharedList<BattleMonsterEvent>& affected);
    ActorStatus ImmunityOf(const BattleMonster& monster);
    std::shared_ptr<MonsterDamagedEvent> Strike(BattleMonster& monster, int32_t damage);
    std::shared_ptr<HeroHealedEvent> DrainLife(int32_t totalDamage);

    BattleEngine& battle;
    BattleHero& hero;
    const bool isCombo;
    const std::vector<BattleHeroId> casters;
    const Hand hand;                                                        // as it was; the cast may change the turn's
    BattleHero::Targets targets;
    const QorNoise noise;
    RandomState& random;                                                    // the hero's own
    const AbilityData& ability;
    SpellTest condition;
    bool forceCritical = false;
    Transfer transfer;
    Masks onHeroes, onMonsters;
    std::vector<BattleMonsterId> cursed;                                    // by this cast
};

}
