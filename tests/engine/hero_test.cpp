/*
 * Tests a single hero against its configuration: levels, alignment, stats, worth, skills,
 * evolution, awakening and runes. The fixture adds a three-star kind with a health of 7 and keeps
 * Data as a live reference to its row. A test changes that row or the tables around it, builds a
 * hero with Make and reads the results. These are worked out when asked for, so a change to the
 * row also reaches a hero built earlier.
 */
#include "engine/player/hero.h"

#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/player/rune.h"
#include "engine/player/rune_codec.h"
#include "protocol/game.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

// A kind of hero with round numbers beside those of the sandbox.
struct HeroTest : testing::Test {
    // The player's id is part of the seed for alignments, so another id would change the draws
    // expected below.
    TestGame Game{"veteran", [](auto& player) { player.Id = "p1"; }};
    QorConfig& Config = Game.Config();
    const HeroDataId Kind{"hero9001"};
    // Used again after a test has added another kind, so the table must not move its rows.
    HeroData& Data = Config.heroes.Add(Kind);
    const int32_t MaxLevel = Config.GetMaxLevelForHero(3);

    HeroTest() {
        Data.Id = Kind;
        Data.Stars = 3;
        Data.HealthMin = Data.HealthMax = 7;
        // With the draw off a new hero gets ha1, so stats don't depend on a seed.
        Config.globals->RandomizeHeroAlignment = false;
        for (int32_t i = 1; i <= 5; i++) {
            HeroAlignmentDataId id(Qor::Format("ha{0}", i));
            Config.heroAlignmentDatas[id].Id = id;
        }
        // Alignments are percentages: 100 leaves health as it is.
        Config.heroAlignmentDatas.At(HeroAlignmentDataId("ha1")).Health = 100;
    }
    Hero Make(int32_t level = 1) { return Hero::CreateRewardHero(Config, HeroId("h"), Kind, level, Qor::Engine::QorNoise("x")); }
    // tokens starts with the requirement at level 1. Adding an id again overwrites its row.
    AbilityDataId AddAbility(const char* id, int32_t maxLevel, std::vector<int32_t> tokens) {
        auto& ability = Config.abilities[AbilityDataId(id)];
        ability.Id = AbilityDataId(id);
        ability.MaxLevel = maxLevel;
        ability.TokenRequirements = std::move(tokens);
        ability.DamageMin = 0;
        ability.DamageMax = 99;
        return ability.Id;
    }
};

TEST_F(HeroTest, LevelsStayWithinTheKind) {
    EXPECT_EQ(Make(0).Level, 1);
    EXPECT_EQ(Make(1000).Level, MaxLevel);
    Data.IsEvolveMaterial = true;
    EXPECT_EQ(Make(5).Level, 1);
}

TEST_F(HeroTest, ExperienceBecomesLevels) {
    // From level 1, 350 pays 100 + 200 for two levels and leaves 50. From level 4, 2000 pays 400
    // for level 5 and the other 1600 are lost, while a hero who is already at 5 keeps what he
    // gets.
    for (int32_t level = 1; level <= 5; level++) Config.heroLevelProgression.At(level).ExperienceRequired = 100 * level;
    struct Case { int32_t Level, Experience, Gained, Left; };
    const Case cases[] = {
        {1, 99, 0, 99}, {1, 100, 1, 0}, {1, 350, 2, 50},
        {4, 2000, 1, 0},                                                    // the highest level keeps none
        {5, 700, 0, 700},
    };
    for (auto [level, experience, gained, left] : cases) {
        auto hero = Make(level);
        EXPECT_EQ(hero.GiveExp(experience, 5), gained);
        EXPECT_EQ(hero.Level, level + gained);
        EXPECT_EQ(hero.Experience, left);
    }
}

// Worked out from the seeds p1.ph1.alignment and so on, apart from this program.
TEST_F(HeroTest, TheServerDrawsTheSameAlignment) {
    auto drawn = [&](const char* hero) {
        HeroId id(hero);
        // The noise is made anew from the two ids, so a hero draws alike each time and only the
        // pool can change the result.
        return Hero::CreatePlayerHero(Config, id, Kind, 1, Hero::CreateNoise(Game.Player().Id(), id)).AlignmentDataId.StringValue();
    };
    for (auto& [id, row] : Config.heroAlignmentDatas) ASSERT_LE(id.StringValue(), "ha5");
    Config.globals->RandomizeHeroAlignment = false;
    EXPECT_EQ(drawn("ph2"), "ha1");
    Config.globals->RandomizeHeroAlignment = true;
    EXPECT_EQ(drawn("ph2"), "ha3");                                         // without ha5, since it does not recover
    EXPECT_EQ(drawn("ph3"), "ha4");
    // Now the kind recovers and ha5 joins the pool; with five to choose from instead of four, the
    // same seeds lead to ha2.
    Data.RecoveryMax = 1;
    EXPECT_EQ(drawn("ph2"), "ha2");
    EXPECT_EQ(drawn("ph3"), "ha2");
}

TEST_F(HeroTest, StatsFollowLevelAlignmentAndCaps) {
    Config.heroAlignmentDatas.At(HeroAlignmentDataId("ha2")).Health = 110;
    auto hero = Make();
    EXPECT_EQ(hero.Health(), 7);
    hero.AlignmentDataId = HeroAlignmentDataId("ha2");
    EXPECT_EQ(hero.Health(), 7);                                            // 7.7, cut
    Data.HealthMax = 107;
    // 107 * 110 / 100 is 117.7, cut to 117.
    EXPECT_EQ(hero.HealthAtLevel(MaxLevel), 117);
    // An alignment missing from the configuration counts as neutral and leaves the full 107.
    hero.AlignmentDataId = HeroAlignmentDataId("of a later game");
    EXPECT_EQ(hero.HealthAtLevel(MaxLevel), 107);
    EXPECT_EQ(hero.ArmorPenetration(), 0);
    Data.DodgeChance = Config.globals->DodgeStatMaxValue + 1;
    EXPECT_EQ(hero.DodgeChance(), Config.globals->DodgeStatMaxValue);
}

TEST_F(HeroTest, WorthByStars) {
    Config.heroSellTracks.At(1).SellThreeStar = 30;
    Config.heroLevelProgression.At(1).GiveExpThreeStar = 100;
    Config.heroLevelProgression.At(1).ExpGiveExpThreeStar = 500;
    auto hero = Make();
    hero.Experience = 7;
    EXPECT_EQ(hero.SellPrice(), 30);
    // Half of his own experience is passed on, cut to a whole number: 100 + 7 / 2 = 103.
    EXPECT_EQ(hero.GetFusionExp(), 103);
    Data.IsExpMonster = true;
    EXPECT_EQ(hero.GetFusionExp(), 503);
    Data.CustomSellTrackId = HeroCustomSellTrackDataId("own");
    Config.heroCustomSellTracks[Data.CustomSellTrackId].SellThreeStar = 9;
    EXPECT_EQ(hero.SellPrice(), 9);
    // No column fits seven stars, so the price is 0 and only the 3 from his own experience remain.
    Data.Stars = 7;
    EXPECT_EQ(hero.SellPrice(), 0);
    EXPECT_EQ(hero.GetFusionExp(), 3);
}

TEST_F(HeroTest, SkillsHaveLimitsAndNeedTokens) {
    Data.Abilities = {AddAbility("fireball", 3, {10, 8, 6})};
    auto hero = Make();
    // Entry level - 1 is read: 10 at level 1 and 6 at level 3, with 0 once there is no next level.
    EXPECT_EQ(hero.GetAbilityTokenRequirement(), 10);
    EXPECT_TRUE(hero.TryUpgradeAbility());
    EXPECT_TRUE(hero.TryUpgradeAbility());
    EXPECT_FALSE(hero.TryUpgradeAbility());
    EXPECT_EQ(hero.AbilityLevel(), 3);
    EXPECT_EQ(hero.GetAbilityTokenRequirement(), 6);
    EXPECT_EQ(hero.GetAbilityNextLevelTokenRequirement(), 0);
    EXPECT_EQ(hero.GetAbilityDamagePct(), 99);
    EXPECT_EQ(hero.GetAbilityUpgradeScrollRequirement(), 1);

    hero.SetComboAbilityLevel(2);                                           // it has no combo
    EXPECT_EQ(hero.ComboAbilityLevel(), 1);
    EXPECT_EQ(hero.GetComboAbilityTokenRequirement() + hero.GetComboAbilityNextLevelTokenRequirement() + hero.GetComboAbilityDamagePct(),
              0);
    // The kind gains a combo after the hero was made, and he can use it at once. Level 9 is held
    // to the ability's 2.
    Data.ComboAbilities = {AddAbility("inferno", 2, {20, 15})};
    hero.SetComboAbilityLevel(9);
    EXPECT_EQ(hero.ComboAbilityLevel(), 2);
    EXPECT_EQ(hero.GetComboAbilityTokenRequirement(), 15);
}

TEST_F(HeroTest, EvolutionHalvesAnotherAbilitysLevel) {
    auto fireball = AddAbility("fireball", 10, {});
    Data.Abilities = {fireball};
    auto& next = Config.heroes.Add(HeroDataId("hero9002"), Data);
    // The row was copied from Data and still carries its id.
    next.Id = HeroDataId("hero9002");
    struct Case { AbilityDataId Ability; int32_t Before, After; };
    // The level survives if the next form has the same ability. For another it is halved and cut,
    // 5 to 2, but not below 1.
    for (auto& [ability, before, after] : {Case{fireball, 5, 5}, {AddAbility("hail", 10, {}), 5, 2}, {AddAbility("hail", 10, {}), 1, 1}}) {
        next.Abilities = {ability};
        auto hero = Make(9);
        hero.Experience = 50;
        hero.SetAbilityLevel(before);
        hero.Evolve(next.Id);
        EXPECT_EQ(hero.AbilityLevel(), after);
        EXPECT_EQ(hero.Level, 1);
        EXPECT_EQ(hero.Experience, 0);
    }
    Data.NextForm = HeroDataId("hero9003");
    EXPECT_EQ(Make().TryGetNextFormData(), std::nullopt);                   // not in this game
    Data.NextForm = next.Id;
    EXPECT_EQ(Make().TryGetNextFormData(), next.Id);

    // The inner assignment sets the kind's track and supplies the key of the new row. Three stars
    // read the third cost, 3; the currency list ends after two, which counts as 0.
    auto& track = Config.evolveTracks[Data.EvolveCostTrack = EvolveCostTrackDataId("own")];
    track.EvolveCosts = {1, 2, 3};
    track.EvolveCurrencyCosts = {1, 2};
    EXPECT_EQ(Make().EvolveCost(), 3);
    EXPECT_EQ(Make().EvolveCurrencyCost(), 0);
}

TEST_F(HeroTest, AwakenedHeroesCostMore) {
    auto addSkill = [&](const char* id) {
        auto& ranks = Config.awakenSkillDatas[AwakenSkillDataId(id)];
        for (int32_t rank = 0; rank < 3; rank++) {
            auto skill = std::make_shared<AwakenSkillData>();
            skill->Rank = AwakenRank(rank);
            // With PartySize equal to the rank, gold adds 2 to the cost and silver 1.
            skill->PartySize = rank;
            ranks[size_t(rank)] = skill;
        }
        auto state = std::make_shared<Pb::Game::AwakenSkillState>();
        state->Id = id;
        return state;
    };
    Data.Cost = 3;
    auto hero = Make();
    EXPECT_EQ(hero.Cost(), 3);
    hero.AwakenState = std::make_shared<Pb::Game::AwakenState>();
    hero.AwakenState->Slot1 = addSkill("a");
    hero.AwakenState->Slot1->Rank = Pb::Game::AwakenSkillState::AwakenRank::Gold;
    hero.AwakenState->Slot3 = addSkill("b");
    hero.AwakenState->Slot3->Rank = Pb::Game::AwakenSkillState::AwakenRank::Silver;
    EXPECT_EQ(hero.Cost(), 3 + 2 + 1);
    EXPECT_EQ(hero.GetAllAwakenSkillDatas().size(), 2u);
    EXPECT_EQ(hero.GetAwakenSkillData(0)->Rank, AwakenRank::Gold);
    // Slots count from 0, so this is Slot2, which was left empty.
    EXPECT_EQ(hero.GetAwakenSkillData(1), nullptr);
    hero.AwakenState->Slot1->Rank = Pb::Game::AwakenSkillState::AwakenRank(3);      // of a later game
    EXPECT_EQ(hero.Cost(), 3 + 1);
}

// The runes of others may be damaged; the rest of the hero is as good as before.
TEST_F(HeroTest, HeroesOfOthersBringTheirRunes) {
    Pb::Game::PvPHero data;
    data.DataId = Kind.StringValue();
    data.Level = 2;
    data.AlignmentId = "ha1";
    Pb::Game::RuneState rune;
    for (int32_t slot : {1, 0, 5}) {
        rune.Slot = slot;
        data.Runes.push_back(RuneEncode(rune));
    }
    data.Runes[1]->Data = "1234";
    // Has to exist before the hero is built, to catch the line logged for the damaged rune.
    LogLines log;
    auto hero = Hero::CreatePvPHero(Game.Metagame(), data);
    EXPECT_EQ(log.size(), 1u);
    auto idIn = [&](int32_t slot) { return hero.GetRuneInSlot(slot) ? hero.GetRuneInSlot(slot)->Id().StringValue() : ""; };
    // The damaged second rune is dropped but still counted, so the third is _r3. Encoded with slot
    // 5, it is found in slot 4.
    EXPECT_THAT((std::vector{idIn(0), idIn(1), idIn(4)}), ElementsAre("", hero.Id.StringValue() + "_r1", hero.Id.StringValue() + "_r3"));
    EXPECT_EQ(hero.GetRuneInSlot(1)->EquippedHeroId(), hero.Id);

    auto before = hero.Runes();
    hero.UnequipRune(before[1]->Id());
    EXPECT_EQ(hero.GetRuneInSlot(1), nullptr);
    EXPECT_NE(before[1], nullptr);
}

}
