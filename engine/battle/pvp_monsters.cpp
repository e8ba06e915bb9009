/*
 * Turns a hero into monster data for battle. The monster takes over the hero's current stats, with
 * health and attack scaled, and gets monster versions of his first ability and first combo
 * ability. Those versions are stored in the configuration under an id of their own, where later
 * monsters find them again. The finished monster is handed to the caller alone.
 */
#include "engine/battle/pvp_monsters.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/player/hero.h"

#include <cmath>

namespace Qor::Engine {

// The monsters' version of a hero's first ability, made when the first monster needs it; empty when there is none.
static AbilityDataId MonsterAbility(QorConfig& conf, const std::vector<AbilityDataId>& heroAbilities) {
    // Later entries of the list are ignored, and a first entry of "None" counts like an empty
    // list.
    if (heroAbilities.empty() || heroAbilities.front().StringValue() == "None") return AbilityDataId();
    // An ability "Heal" is stored as "m_Heal", so monsters whose heroes share it use the same
    // entry.
    AbilityDataId id(Format("m_{0}", heroAbilities.front()));
    if (conf.abilities.Contains(id)) return id;
    auto* known = conf.abilities.Find(heroAbilities.front());
    // An ability that the configuration doesn't know and one without a monster version both end as
    // the empty id. Nothing is stored for them, so the next monster tries again.
    auto ability = known ? CreateMonsterAbilityFromHeroAbility(*known, id) : std::nullopt;
    return ability ? conf.abilities.Add(id, std::move(*ability)).Id : AbilityDataId();
}

// Halves go to the even neighbour.
static int32_t Scaled(int32_t stat, float multiplier) { return int32_t(std::nearbyint(float(stat) * multiplier)); }

std::shared_ptr<MonsterData> CreateMonsterFromHero(QorConfig& conf, const Hero& hero, const MonsterDataId& id, float fortHealthMultiplier) {
    const HeroData& kind = hero.HeroData();
    auto monster = std::make_shared<MonsterData>();
    monster->Id = id;
    monster->NameKey = HeroData::GetNameLocKey(kind.Id);
    monster->Type = MonsterType::PvP;
    monster->Stars = kind.Stars;
    monster->Level = hero.Level;
    monster->Size = 2;
    monster->LargePortraitId = monster->PortraitId = monster->CaptureId = kind.Id;
    monster->Elements = {hero.Elements()};
    monster->Traits = kind.Traits;

    // The result is rounded to a whole number: with a multiplier of 1.5, 5 health gives 7.5 and
    // becomes 8, while 3 gives 4.5 and becomes 4.
    monster->Health = Scaled(hero.Health(), fortHealthMultiplier);
    monster->AreaStrength = monster->DrainStrength = Scaled(hero.Attack(), conf.globals->PvpDefendingPartyStrengthMultiplier);
    monster->Defence = hero.Defence();
    monster->TurnDelay = kind.PvpTurnDelay;
    monster->CriticalChance = hero.CriticalChance();
    monster->CriticalMult = hero.CriticalMult();
    monster->DodgeChance = hero.DodgeChance();
    monster->Accuracy = hero.Accuracy();
    monster->ReflectChance = hero.ReflectChance();
    monster->DestroyChance = hero.DestroyChance();
    monster->LeechChance = hero.LeechChance();

    monster->PvpHero = hero.Id;
    monster->PvpRecovery = hero.Recovery();
    monster->PvpArmorPenetration = hero.ArmorPenetration();
    monster->PvpAbilityLevel = hero.AbilityLevel();
    monster->PvpComboAbilityLevel = hero.ComboAbilityLevel();
    monster->PvpAbility = MonsterAbility(conf, kind.Abilities);
    monster->PvpComboAbility = MonsterAbility(conf, kind.ComboAbilities);
    monster->PvpLeaderSkill = kind.LeaderSkill;
    monster->PvpAwakenSkills = hero.GetAllAwakenSkillDatas();
    return monster;
}

// Monsters have no cards, so what changes the hand is nothing to them. They keep the ability's name and description.
std::optional<AbilityData> CreateMonsterAbilityFromHeroAbility(const AbilityData& ability, const AbilityDataId& id) {
    if (ability.IsCardSwapSkill()) return std::nullopt;
    // Starts from the whole hero ability, so a field that isn't reset below keeps the hero's
    // value.
    AbilityData copy = ability;
    copy.Id = id;
    copy.InfoKey.clear();
    copy.EffectId.clear();
    copy.MonsterCastHitEffectId.clear();
    if (ability.ShieldMin >= 1) copy.Type = SpellType::DefensiveArea;
    copy.StateAdd &= ~ActorStatus::Delayed;
    copy.Delay = copy.Repeat = 0;
    copy.ElementSwapTo = Elements::None;
    copy.ElementSwapPosition = ElementSwapPosition::Any;
    copy.MonsterFlags = MonsterAbilityFlags::None;
    copy.Autoplay = copy.BlockSkillCharge = false;
    return copy;
}

}
