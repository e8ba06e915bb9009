#include "tests/support/played_battle.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_screen_view.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

struct AbilitiesInBattle : PlayedBattle {
    void Begin() {
        PlayedBattle::Begin();
        Enter("dung1");
    }
    Engine::BattleHero& Hero(size_t index) { return *Game.BattleEngine()->HeroObjects().at(index); }
    void Touch(size_t hero) {
        Stage.Tap("HeroField/" + Hero(hero).Id.StringValue());
        Stage.Run(0.3);
    }
    std::string Opened() const { return Stage.TextOf("HeroName"); }
    bool IsOpen() const { return Stage.At("SpecialAbilityMenu").Active(); }
    void Settle() { ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State(); }
};

TEST_F(AbilitiesInBattle, AreOpenedAndClosedByTouches) {
    Begin();
    Touch(0);
    EXPECT_EQ(Opened(), Hero(0).HeroData.Name());
    Touch(1);
    EXPECT_EQ(Opened(), Hero(1).HeroData.Name());
    Touch(1);
    EXPECT_FALSE(IsOpen());
    Touch(0);
    Stage.PressBack();
    EXPECT_FALSE(IsOpen());
    Touch(0);
    Stage.Tap("DealButton/Button");
    EXPECT_FALSE(IsOpen());
    Settle();
    Stage.Tap("StandButton");
    Touch(0);
    EXPECT_FALSE(IsOpen()) << "The turn is over.";
}

TEST_F(AbilitiesInBattle, AreCastWhenTheyAreReady) {
    Begin();
    auto& hero = Hero(0);
    Touch(0);
    EXPECT_TRUE(Stage.At("SpecialAbility/Charging").Active());
    EXPECT_THAT(Stage.TextOf("Turns"), HasSubstr(Format("{0}", hero.Ability.TokenRequirement - Game.BattleEngine()->State().GetHeroTokenCount(hero.Id))));
    Touch(0);
    hero.AddTokens(1000);
    TapMove();
    Settle();
    Touch(0);
    EXPECT_EQ(Stage.TextOf("SkillName"), hero.Ability.Data->Name());
    Stage.Tap("SpecialAbility/Active");
    EXPECT_FALSE(IsOpen());
    Settle();
    EXPECT_LT(Game.BattleEngine()->State().GetHeroTokenCount(hero.Id), hero.Ability.TokenRequirement) << "It was paid for.";
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// What can't be used now says why.
TEST_F(AbilitiesInBattle, TellWhyNot) {
    Begin();
    Hero(0).AddTokens(1000);
    Hero(0).AddStatus(ActorStatus::Frozen, {4}, {});
    Stage.Run(1);
    Touch(0);
    Stage.Tap("SpecialAbility/Active");
    Stage.Run(0.3);
    EXPECT_EQ(Stage.At("InfoPopup/Description").Get<Platform::Text>()->GetText(), "The ice must melt first.");
    EXPECT_EQ(Game.BattleEngine()->State().GetHeroTokenCount(Hero(0).Id), Hero(0).Ability.TokenRequirement);
}

}
}
