/*
 * Checks the rules around a player's heroes: the chain of forms, power and stat totals, the badges
 * for possible improvements, and the requests that mark heroes. The fixture builds one game, takes
 * the engine and the configuration from it by reference, and adds heroes whose stats the test
 * chooses, so that expected sums can be worked out by hand. A change to the configuration or to a
 * hero shows in the engine's next answer, which the tests of forms and badges rely on.
 */
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

struct HeroEngineTest : testing::Test {
    // Declared first, since the two references below are taken from it while the fixture is being
    // built.
    TestGame Game;
    HeroEngine& Heroes = *Game.Metagame().HeroEngine;
    QorConfig& Config = Game.Config();

    // A kind with these stats at every level, and one of it under the id.
    Hero& Add(const std::string& id, int32_t health, int32_t attack, int32_t defence, int32_t recovery) {
        // A copied row keeps whatever else a kind needs; equal minimum and maximum make a stat the
        // same at each level.
        HeroData kind = Config.heroes.At(HeroDataId("FireBrakka1"));
        kind.Id = HeroDataId("kind of " + id);
        kind.HealthMin = kind.HealthMax = health;
        kind.AttackMin = kind.AttackMax = attack;
        kind.DefenceMin = kind.DefenceMax = defence;
        kind.RecoveryMin = kind.RecoveryMax = recovery;
        Config.heroes.Set(kind.Id, kind);
        Hero hero(Config, HeroId(id), kind.Id, 1);
        hero.AlignmentDataId = HeroAlignmentDataId("ha1");
        return Heroes.Add(std::move(hero));
    }
};

TEST_F(HeroEngineTest, FormsAreFoundInBothDirections) {
    using Ids = std::vector<HeroDataId>;
    HeroDataId first("FireBrakka1"), second("FireBrakka2"), third("FireBrakka3");
    // Asked from the middle, false puts the hero itself first, while true gives the order of the
    // chain.
    EXPECT_EQ(Heroes.GetHeroAllForms(second, false), (Ids{second, first, third}));
    EXPECT_EQ(Heroes.GetHeroAllForms(second, true), (Ids{first, second, third}));
    EXPECT_EQ(Heroes.GetMaxFormHeroDataId(first), third);
    EXPECT_EQ(Heroes.GetHeroMaxStars(first), Config.heroes.At(third).Stars);
    Config.heroes.At(third).NextForm = first;                               // a circle ends too
    EXPECT_EQ(Heroes.GetMaxFormHeroDataId(first), third);
    // A form that leads to itself is the last one, so the walk stops here without reaching the
    // third.
    Config.heroes.At(second).NextForm = second;
    EXPECT_EQ(Heroes.GetMaxFormHeroDataId(first), second);
}

TEST_F(HeroEngineTest, PowerWeighsTheStats) {
    auto& hero = Add("x", 1375, 300, 200, 120);
    hero.SetAbilityLevel(3);
    hero.SetComboAbilityLevel(2);
    // 1375 / 10, 300 / 5, 200 / 4 and 120 * 0.4 make 295.5; skills at levels 3 and 2 add 25, and
    // 320.5 is cut to 320.
    EXPECT_EQ(Heroes.GetHeroPower(hero.Id), 320);                           // 137.5 + 60 + 50 + 48 + 25
    // A kind has no learned levels: two skills at level 1 add 10, and 305.5 is cut to 305.
    EXPECT_EQ(Heroes.GetHeroPower(hero.HeroDataId), 305);
    auto& parties = *Game.Metagame().PartyEngine;
    // hero is used again after this second Add, so adding must not move heroes already held.
    parties.PartyFriendHero = Add("lent", 5000, 0, 0, 0).Id;
    EXPECT_EQ(Heroes.GetPartyPower({hero.Id, HeroId(), parties.PartyFriendHero}, false), 320);
}

TEST_F(HeroEngineTest, TotalsCountRunesAwakeningSeasonAndLeader) {
    auto& hero = Add("x", 1000, 10, 10, 10);
    AwakenSkillData five;
    five.Id = AwakenSkillDataId("five");
    five.Range = AwakenSkillRange::Party;
    five.HealthBoost = 5;
    Config.awakenSkillDatas.Set(five.Id, {std::make_shared<AwakenSkillData>(five), nullptr, nullptr});
    hero.AwakenState = std::make_shared<Pb::Game::AwakenState>();
    hero.AwakenState->Slot1 = std::make_shared<Pb::Game::AwakenSkillState>();
    hero.AwakenState->Slot1->Id = "five";
    SkillData leader;
    leader.Id = SkillDataId("tenth");
    leader.HealthBoost = 10;
    Config.skills.Set(leader.Id, leader);
    EXPECT_EQ(Heroes.GetTotal(RuneStat::Health, {hero.Id}, SkillDataId("None"), false), 1050);
    // The boosts multiply: 1050 * 1.10 = 1155, where adding 5 and 10 percent would give 1150. The
    // empty id adds nothing.
    EXPECT_EQ(Heroes.GetTotal(RuneStat::Health, {hero.Id, HeroId()}, leader.Id, false), 1155);
    EXPECT_EQ(Heroes.GetTotal(RuneStat::Health, {hero.Id}, leader.Id, false, Elements::Water), 0);
}

TEST_F(HeroEngineTest, BadgesTellWhatCanBeImproved) {
    auto anybody = [](const HeroId&, HeroSacrificeType) { return true; };
    EXPECT_EQ(Heroes.GetHeroAvailableSkillUpgradeCount(HeroId("h1")), 1);
    EXPECT_EQ(Heroes.HeroMarkerCount(HeroId("h1"), anybody), 1);
    EXPECT_EQ(Heroes.HeroMarkerCount(HeroId("h10"), anybody), 0);           // a material
    // Unlike GetHero, which throws, the count takes an unknown id as zero.
    EXPECT_EQ(Heroes.HeroMarkerCount(HeroId("somebody"), anybody), 0);

    auto& ready = Heroes.GetHero(HeroId("h8"));
    ready.Level = ready.GetMaxLevel();
    // A reference into the configuration, so raising Count below changes what the engine asks for.
    auto& materials = Config.heroes.At(ready.HeroDataId).EvolveMaterials;
    materials = {{HeroDataId("hero5"), HeroSacrificeType::Hero, 1, 2, Elements::Fire}};
    EXPECT_TRUE(Heroes.HeroEvolveAvailable(ready.Id, anybody));
    EXPECT_EQ(Heroes.HeroMarkerCount(ready.Id, anybody), 2);
    // The callback decides who may be given up; without h11 too few are left.
    EXPECT_FALSE(Heroes.HeroEvolveAvailable(ready.Id, [](const HeroId& hero, HeroSacrificeType) { return hero != HeroId("h11"); }));
    materials[0].Count = 3;
    EXPECT_FALSE(Heroes.HeroEvolveAvailable(ready.Id, anybody));
}

TEST_F(HeroEngineTest, MarksAreSentOnce) {
    Heroes.SetHeroSeen(HeroId("h1"));
    Heroes.SetAllHeroesSeen();
    EXPECT_TRUE(Game.Requests.All.empty());                                 // nobody is new

    Heroes.GetHero(HeroId("h2")).IsNew = Heroes.GetHero(HeroId("h3")).IsNew = true;
    Heroes.SetHeroSeen(HeroId("h2"));
    EXPECT_EQ(Game.Requests.Last<Pb::Messages::C2S_HeroSeen>().HeroId, "h2");
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().HeroEngine->SetHeroSeen(HeroId("h2")); });
    // h2 is seen by now, but h3 is still new, so there is something to send.
    Heroes.SetAllHeroesSeen();
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().HeroEngine->SetAllHeroesSeen(); });
    Heroes.SetHeroFavorite(HeroId("h4"));
    EXPECT_FALSE(Game.Requests.Last<Pb::Messages::C2S_HeroSetFavorite>().Favorite);
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().HeroEngine->SetHeroFavorite(HeroId("h4")); });
    EXPECT_EQ(Game.Requests.All.size(), 3u);
}

TEST_F(HeroEngineTest, AnUnknownHeroIsAnError) { EXPECT_THROW(Heroes.GetHero(HeroId("nobody")), std::out_of_range); }
