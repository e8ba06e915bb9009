/*
 * Turns PvP heroes into the monsters that defend for them and checks the stats and abilities these
 * get. Each test adds its heroes to the rows of an Arena, builds a QorConfig from the rows and
 * lets Defend make the monster. The configuration is shared by all monsters of a test and grows,
 * because the monster versions of abilities are stored in it.
 */
#include "engine/battle/pvp_monsters.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/player/hero.h"
#include "tests/support/config_rows.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

// Heroes of one level whose stats are what they are configured to.
struct Arena {
    // The multiplier of 0.5 halves the strengths of a defender, the maximum of 30 caps its
    // critical chance, and an alignment of 100 leaves the stats as they are.
    Arena() {
        rows.Globals->PvpDefendingPartyStrengthMultiplier = 0.5f;
        rows.Globals->CriticalChanceStatMaxValue = 30;
        auto& alignment = AddRow(rows.HeroAlignments, "ha1");
        alignment.Health = alignment.Attack = alignment.Defence = alignment.Recovery = 100;
        auto& strike = AddRow(rows.Abilities, "strike");
        // Carries more than a monster keeps: of the two states only Poisoned survives, and the
        // repeat and the effect are dropped, while the damage stays.
        strike.Type = "OffensiveSingle", strike.StateAdd = {"Poisoned", "Delayed"}, strike.Repeat = 2, strike.EffectId = "slash";
        strike.DamageMax = 250;
        auto& ward = AddRow(rows.Abilities, "ward");
        ward.Type = "Support", ward.ShieldMin = 1;
        // Neither a new hand nor the row called None gives a monster anything to use, so both end
        // as an empty ability.
        AddRow(rows.Abilities, "shuffle").NewHand = true;
        AddRow(rows.Abilities, "None");
    }
    Pb::Config::HeroData& Hero(const char* id, std::vector<std::string> abilities, std::vector<std::string> comboAbilities = {}) {
        auto& row = AddRow(rows.Heroes, id);
        row.Abilities = std::move(abilities);
        row.ComboAbilities = std::move(comboAbilities);
        return row;
    }
    // Initialised before the body of the constructor runs, although it is declared last, so the
    // constructor can already add rows to it.
    Pb::Config::GameConfig rows = EmptyConfig();
};

// The configuration is not const, since making a monster may add abilities to it.
std::shared_ptr<MonsterData> Defend(QorConfig& conf, const char* kind, float fort = 1) {
    return CreateMonsterFromHero(conf, Hero::CreatePvPHero(conf, HeroDataId(kind), 1, 1, 1), MonsterDataId(Format("pvp_{0}", kind)), fort);
}

TEST(PvpMonsters, TakeTheHerosStatsRoundedToEven) {
    Arena arena;
    auto& row = arena.Hero("h1", {});
    row.HealthMin = row.HealthMax = 101, row.AttackMin = row.AttackMax = 5, row.CriticalChance = 50, row.Elements = {"Fire", "Dark"};
    row.Traits = {"Undead"}, row.Stars = 1, row.LeaderSkill = "fury", row.PvpTurnDelay = 3;
    QorConfig conf(arena.rows);
    // The fort raises health alone: 101 * 1.5 is 151.5, which rounds to 152. The strengths ignore
    // it and take the multiplier instead: 5 * 0.5 is 2.5, which goes down to the even 2.
    auto monster = Defend(conf, "h1", 1.5f);
    EXPECT_EQ(monster->Health, 152);     // 151.5
    EXPECT_EQ(monster->AreaStrength, 2); // 2.5
    EXPECT_EQ(monster->DrainStrength, 2);
    EXPECT_EQ(monster->CriticalChance, 30);
    // Both elements are joined as flags in a single entry and do not become two entries.
    EXPECT_EQ(monster->Elements, std::vector{Elements::Fire | Elements::Dark});
    EXPECT_EQ(monster->TurnDelay, 3);
    EXPECT_EQ(monster->Type, MonsterType::PvP);
    EXPECT_EQ(monster->Name(), "hero.h1.name");
    EXPECT_EQ(monster->PvpLeaderSkill.StringValue(), "fury");
    EXPECT_EQ(monster->PvpPartyIndex, -1);
    // The monster is handed to the caller only; it never enters the configuration's own list.
    EXPECT_FALSE(conf.monsters.Contains(monster->Id));
}

TEST(PvpMonsters, UseTheirOwnVersionOfTheAbilities) {
    Arena arena;
    arena.Hero("h1", {"strike"}, {"ward"});
    arena.Hero("h2", {"shuffle"}, {"None"});
    arena.Hero("h3", {"forgotten"});
    QorConfig conf(arena.rows);
    auto monster = Defend(conf, "h1");
    ASSERT_EQ(monster->PvpAbility.StringValue(), "m_strike");
    auto& strike = conf.abilities.At(monster->PvpAbility);
    EXPECT_EQ(strike.StateAdd, ActorStatus::Poisoned);
    EXPECT_EQ(strike.Repeat, 0);
    EXPECT_EQ(strike.EffectId, "");
    EXPECT_EQ(strike.DamageMax, 250);
    EXPECT_EQ(strike.Name(), "ability.strike.name");
    EXPECT_EQ(conf.abilities.At(monster->PvpComboAbility).Type, SpellType::DefensiveArea);

    // The first monster has added its abilities by now. A second one of the same hero reuses them,
    // and h2 and h3 add none, the latter because its ability has no row, so the size must not
    // change.
    auto count = conf.abilities.Size();
    EXPECT_EQ(Defend(conf, "h1")->PvpAbility, monster->PvpAbility);
    auto shuffler = Defend(conf, "h2");
    EXPECT_TRUE(shuffler->PvpAbility.IsEmpty() && shuffler->PvpComboAbility.IsEmpty());
    EXPECT_TRUE(Defend(conf, "h3")->PvpAbility.IsEmpty());
    EXPECT_EQ(conf.abilities.Size(), count);
}

}
