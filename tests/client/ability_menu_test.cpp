/*
 * Plays battles through the screen and watches the menu that a touch on a hero opens: when it
 * opens and closes, what its buttons do and what it says. AbilitiesInBattle has the helpers that
 * the tests share; GreatAbilitiesInBattle and its Spanish variant build on it for the combo
 * abilities. The tests tap through Stage and compare what is shown with the state in
 * Game.BattleEngine(). Begin has to come before Hero and Touch, which need a running battle.
 */
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/language.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/rules/heroes/party_engine.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::EndsWith;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;

struct AbilitiesInBattle : PlayedBattle {
    using PlayedBattle::PlayedBattle;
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
    // The assertion ends only this helper: after a timeout the test is marked as failed but goes
    // on.
    void Settle() { ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State(); }
};

TEST_F(AbilitiesInBattle, AreOpenedAndClosedByTouches) {
    Begin();
    Stage.TapTwice("HeroField/" + Hero(0).Id.StringValue(), 0.4);
    EXPECT_EQ(Opened(), Hero(0).HeroData.Name());
    Touch(1);
    EXPECT_EQ(Opened(), Hero(1).HeroData.Name());
    // The same hero again closes the menu, while another hero, as above, takes it over.
    Touch(1);
    EXPECT_FALSE(IsOpen());
    Touch(0);
    Stage.PressBack();
    EXPECT_FALSE(IsOpen());
    Touch(0);
    Stage.Tap("DealButton/Button");
    EXPECT_FALSE(IsOpen());
    Settle();
    // No Settle after this: the touch has to come while the player can't move.
    Stage.Tap("StandButton");
    Touch(0);
    EXPECT_FALSE(IsOpen()) << "The turn is over.";
}

TEST_F(AbilitiesInBattle, AreCastWhenTheyAreReady) {
    Begin();
    auto& hero = Hero(0);
    Touch(0);
    EXPECT_TRUE(Stage.At("SpecialAbility/Charging").Active());
    // With a requirement of 10 and 4 tokens held, the menu has to show a 6.
    int32_t missing = hero.Ability.TokenRequirement - Game.BattleEngine()->State().GetHeroTokenCount(hero.Id);
    EXPECT_THAT(Stage.TextOf("SpecialAbility/Turns"), HasSubstr(Format("{0}", missing)));
    Stage.Tap("SpecialAbility/Charging");
    Stage.Run(0.3);
    EXPECT_TRUE(IsOpen());
    EXPECT_FALSE(Stage.World.Root.Search("InfoPopup"));
    Touch(0);
    // Far more than he needs; the count stops at TokenRequirement, as TellWhyNot checks.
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
    // With the tokens full, the ice is all that stands in the way.
    Hero(0).AddStatus(ActorStatus::Frozen, {4}, {});
    Stage.Run(1);
    Touch(0);
    Stage.Tap("SpecialAbility/Active");
    Stage.Run(0.3);
    EXPECT_EQ(Stage.At("InfoPopup/Description").Get<Platform::Text>()->GetText(), "The ice must melt first.");
    // The refused tap has cost nothing.
    EXPECT_EQ(Game.BattleEngine()->State().GetHeroTokenCount(Hero(0).Id), Hero(0).Ability.TokenRequirement);
}

// A slow device takes several touches in one frame.
TEST_F(AbilitiesInBattle, KnowTheCardsThatTheSameFrameDealt) {
    Begin();
    auto& hero = Hero(0);
    auto newHand = *hero.Ability.Data;
    newHand.Id = AbilityDataId("newHand");
    newHand.NewHand = true;
    Game.Configs().abilities.Set(newHand.Id, newHand);
    // The hero has to point to the entry in Configs, since the local copy is gone before the
    // fixture is.
    hero.Ability.Data = Game.Configs().abilities.Find(newHand.Id);
    hero.AddTokens(1000);
    Stage.Run(1);
    Platform::Onlooker eyes(Stage.World);
    // There is no Run between the two taps, so the hero is touched before a frame has shown the
    // dealt cards.
    eyes.Tap(Stage.At("DealButton/Button"));
    eyes.Tap(Stage.At("HeroField/" + hero.Id.StringValue()));
    Stage.Run(2);
    Stage.Tap("SpecialAbility/Active");
    EXPECT_FALSE(IsOpen()) << "He asks for cards that are there.";
}

struct GreatAbilitiesInBattle : AbilitiesInBattle {
    GreatAbilitiesInBattle() : AbilitiesInBattle("champion") {}
    void Charge(size_t hero) {
        // AddComboToken hands back what there is to tell; it is posted here so that those who
        // listen to the battle hear of it.
        Game.BattleEngine()->Events.Post(Hero(hero).AddComboToken(1000));
        Stage.Run(3);
    }
};

TEST_F(GreatAbilitiesInBattle, SayAllThatTheyDo) {
    Begin();
    auto& curse = Game.Configs().abilities.At(AbilityDataId("DarkCurseCombo"));     // has the longest text
    // A hero whom the configuration does not know: the menu still has to open without a word in
    // the log.
    curse.ComboHeroes2 = {HeroDataId("somebody of tomorrow")};
    Hero(0).ComboAbility.Data = &curse;
    Touch(0);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
    auto& description = *Stage.At("ComboAbility/Disabled").Search("Description")->Get<Platform::Text>();
    EXPECT_THAT(description.GetText(), HasSubstr("weaker for 2 turns"));
    // A run that ends in an ellipsis was cut off. The text has to fit as a whole, and the check
    // below keeps it from shrinking too far for that.
    for (auto& run : description.Block().Runs) EXPECT_THAT(run.Text, Not(EndsWith("…")));
    EXPECT_GE(description.Block().Font.Size, 13) << "too small to read";
}

struct InSpanish {                                                          // from before the login
    InSpanish() { TestCallbacks::SpokenLanguage = int32_t(SystemLanguage::Spanish); }
    ~InSpanish() { TestCallbacks::SpokenLanguage = -1; }
};
// The order of the bases matters: InSpanish sets the language before PlayedBattle is built, and
// resets it only after that is gone.
struct SpanishAbilitiesInBattle : InSpanish, GreatAbilitiesInBattle {};

TEST_F(SpanishAbilitiesInBattle, AreNamedAndCountedInSpanish) {
    Begin();
    Hero(0).ComboAbility.Data = Game.Configs().abilities.Find(AbilityDataId("NatureVolleyCombo"));         // has the longest name
    Touch(0);
    auto& ability = Stage.At("ComboAbility/Disabled");
    for (auto& run : ability.Search("SkillName")->Get<Platform::Text>()->Block().Runs) EXPECT_THAT(run.Text, Not(EndsWith("…")));
    // With a decimal comma; 6.88 would mean that numbers are not yet written the Spanish way.
    EXPECT_THAT(ability.Search("Description")->Get<Platform::Text>()->GetText(), HasSubstr("×6,88"));
}

TEST_F(GreatAbilitiesInBattle, NeedThePartnerToBeReady) {
    // Before Begin, which enters the dungeon with this party.
    Game.Metagame().PartyEngine->SetPartyInternal(0, {HeroId("h1"), HeroId("h6")}, {}, true);
    Begin();
    Charge(0);
    Touch(0);
    EXPECT_TRUE(Stage.At("SpecialAbilityMenu/ComboAbility/Active/States/Charging").Active());
    Stage.Tap("ComboAbility/Active");
    Stage.Run(0.3);
    EXPECT_EQ(Stage.At("InfoPopup/Description").Get<Platform::Text>()->GetText(), "The others are still charging.");
    // Closes the menu, so that it opens anew when the second hero is charged, too.
    Touch(0);
    Charge(1);
    Touch(0);
    Stage.Tap("ComboAbility/Active");
    Settle();
    // Both heroes pay, not just the one whose menu was used.
    for (size_t hero : {0u, 1u}) EXPECT_LT(Game.BattleEngine()->State().GetHeroComboTokenCount(Hero(hero).Id), Hero(hero).ComboAbility.TokenRequirement);
}

}
}
