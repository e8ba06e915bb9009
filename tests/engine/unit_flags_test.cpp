/*
 * Checks the small conversions for skills, statuses, spells, party sizes, rarities and currency
 * names against fixed answers. The tests share nothing, so their order does not matter. Values
 * without a counterpart and combinations of flags have a defined answer too, and callers get that
 * answer instead of an error.
 */
#include "engine/foundation/unit_flags.h"

#include "protocol/game.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

TEST(UnitFlags, SkillsAndTheirStatuses) {
    struct Case { SpecialSkills Skill; ActorStatus Status; bool All; };
    // A combination has no status of its own: Poison | Burn gives None and false, although each of
    // the two alone gives a status and true.
    const Case cases[] = {
        {SpecialSkills::None, ActorStatus::None, false},          {SpecialSkills::Stun, ActorStatus::Stunned, false},
        {SpecialSkills::Enrage, ActorStatus::Enraged, false},     {SpecialSkills::Freeze, ActorStatus::Frozen, false},
        {SpecialSkills::Curse, ActorStatus::Cursed, false},       {SpecialSkills::DrainLife, ActorStatus::None, false},
        {SpecialSkills::Regeneration, ActorStatus::None, false},  {SpecialSkills::Poison, ActorStatus::Poisoned, true},
        {SpecialSkills::Corrupt, ActorStatus::Corrupted, true},   {SpecialSkills::Burn, ActorStatus::Burning, true},
        {SpecialSkills::Poison | SpecialSkills::Burn, ActorStatus::None, false},
    };
    for (auto& [skill, status, all] : cases) {
        EXPECT_EQ(CorrespondingActorStatus(skill), status) << NameOf(skill);
        EXPECT_EQ(AffectsAllHeroesAtOnce(skill), all) << NameOf(skill);
    }
    EXPECT_FALSE(AffectsAllHeroesAtOnce(ActorStatus::Poisoned | ActorStatus::Burning));
    // ~None has every bit set. Split into flags and joined again it must be exactly All, without
    // bits that belong to no flag.
    EXPECT_EQ(CombineFlags(GetFlags(~ActorStatus::None)), ActorStatus::All);
}

TEST(UnitFlags, Spells) {
    // Runs over the members of the enum itself, so a new spell is held to its name at once: Off in
    // front means offensive, Area at the end means area. TransferringSingle is offensive without
    // the prefix.
    for (auto& [name, value] : MembersOf<SpellType>()) {
        auto spell = SpellType(value);
        EXPECT_EQ(IsOffensive(spell), name.starts_with("Off") || name == "TransferringSingle") << name;
        EXPECT_EQ(IsArea(spell), name.ends_with("Area")) << name;
    }
}

TEST(UnitFlags, PartySizes) {
    // The own party comes first and the enemy second: 3 against 5 makes the enemy larger.
    EXPECT_EQ(PartySizesToRelative(3, 5), RelativePartySize::EnemyLarger);
    EXPECT_EQ(PartySizesToRelative(5, 3), RelativePartySize::EnemySmaller);
    EXPECT_EQ(PartySizesToRelative(4, 4), RelativePartySize::EnemyEqual);
}

TEST(UnitFlags, RaritiesOfRecords) {
    using ServerRarity = Pb::Game::RuneEnum::RuneRarity;
    EXPECT_EQ(ConvertFromServer(ServerRarity::InvalidRarity), RuneRarity::None);
    EXPECT_EQ(ConvertFromServer(ServerRarity::Deity), RuneRarity::Deity);
    // A number without a counterpart becomes Uncommon, here and on the way back with -1.
    // InvalidRarity is different, as it has None for a counterpart.
    EXPECT_EQ(ConvertFromServer(ServerRarity(9)), RuneRarity::Uncommon);
    EXPECT_EQ(ConvertToServer<ServerRarity>(RuneRarity::Epic), ServerRarity::Epic);
    EXPECT_EQ(ConvertToServer<ServerRarity>(RuneRarity(-1)), ServerRarity::Uncommon);
}

TEST(UnitFlags, RunesAndScrolls) {
    EXPECT_EQ(ScrollRarity(ScrollType::Skill), Rarity::Rare);
    EXPECT_EQ(ScrollRarity(ScrollType::Royal), Rarity::Epic);
    EXPECT_EQ(ScrollRarity(ScrollType::Combo), Rarity::Legendary);
    EXPECT_EQ(RuneStoneRarity(RuneStone::Spiritual), RuneRarity::Deity);
    // The last two parts are the 3 as it was given and the rarity as a number, 4 for Epic.
    EXPECT_EQ(CreateRuneCurrencyId(RuneSetStat::Attack, RuneStat::Health, 3, RuneRarity::Epic), "runes_attack_health_3_4");
    EXPECT_EQ(CreateScrollCurrencyId(ScrollType::Skill, Elements::Fire), "scrolls_skill_fire");
}

}
