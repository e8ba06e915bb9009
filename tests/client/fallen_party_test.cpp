/*
 * Lets a party fall in battle and checks what follows when the player is asked whether to pay and
 * fight on or to give up. The fixture changes the configs between Begin and Enter, so that the
 * monsters are deadly by the time the dungeon is entered. From there the tests tap through the
 * windows as a player would and compare three views: the rules in Game.BattleEngine(), the client
 * in Hub->BattleClient and the texts on the Stage.
 */
#include "client/battle/battle_screen_view.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

struct FallenParty : PlayedBattle {
    // Strength and health both grow a thousandfold, so a monster with 50 health has 50,000. The
    // first fells the party soon, the second keeps the party from winning before that.
    void MeetGiants() {
        Begin();
        for (auto& [id, monster] : Game.Configs().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
        Enter("dung3");
    }
    // The gems go before the first blow, so the question later leads to the offer in
    // NotEnoughGemsBattle instead of being paid at once. An ASSERT that fails in a helper leaves
    // just that helper; HasFailure ends the loop in that case.
    void Fall() {                                                           // without gems
        MeetGiants();
        OpenStore();
        Game.Player().TryConsumeGems(Game.Player().Gems(), {});
        while (!IsAsked() && !HasFailure()) {
            TapMove();
            Stage.RunUntil([&] { return CanMove() || IsAsked(); }, 30);
        }
    }
    // The rules know before the player sees it. He is asked whether he would leave.
    void FallUnseenInTheMenu() {
        MeetGiants();
        // Asks the rules for the health and not the bar on the screen, so the loop ends while the
        // client is still showing the last blow. That leaves time to open the menu before the
        // question comes.
        while (Game.BattleEngine()->State().GetCombinedHealth() > 0) {
            ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 30)) << State();
            TapMove();
            Stage.Run(0.2);
        }
        Answer("MenuButton/Button");
        // Stops with the confirmation open. The test that called it answers with
        // Notifications/YesButton at the moment it needs.
        Answer("Settings/HomeButton");
    }
    // Whoever kills one of these dies with it.
    void MeetBombs() {
        Begin();
        AbilityData blast;
        blast.Id = AbilityDataId("blast");
        blast.Type = SpellType::OffensiveArea;
        blast.TargetElements = Elements::All;
        blast.DamageMax = 1'000'000;
        blast.MonsterFlags = MonsterAbilityFlags::ActivateAtDeath;
        // Monsters name their ability by id alone, so the blast has to be in the configs before
        // they are given it.
        Game.Configs().abilities.Set(blast.Id, blast);
        for (auto& [id, monster] : Game.Configs().monsters) monster->Ability = {blast.Id};
        Enter("dung3");
    }
    // Strikes one chosen monster with a copy of the hero's own ability, turned into a
    // single-target spell, so that no other monster is hit by the blow itself.
    void Kill(const BattleMonsterId& monster) {
        auto& hero = *Game.BattleEngine()->HeroObjects().front();
        auto arrow = *hero.Ability.Data;
        arrow.Id = AbilityDataId("arrow");
        arrow.Type = SpellType::OffensiveSingle;
        Game.Configs().abilities.Set(arrow.Id, arrow);
        // The data pointer comes from the configs, since the local arrow is gone when Kill
        // returns.
        hero.Ability = {arrow.Id, Game.Configs().abilities.Find(arrow.Id), 1, 0, 1'000'000, 0, 0};
        // Cast is told the hero but not the target; that is taken from what the client shows as
        // targeted.
        Hub->BattleClient->Shown.Target = monster;
        ASSERT_TRUE(Hub->BattleClient->BattleControls->Cast(hero.Id, false));
    }
    // What the player reads on the bar, which may lag behind the health that the rules hold.
    std::string Health() const { return Hub->BattleClient->Screen().HealthBar->Text()->GetText(); }
    bool IsAsked() const { return CanTap("Dungeon.Death/UseCurrencyButton"); }
    // Waits up to five seconds for the button to be tappable, with half a second before and after
    // the tap for windows that are still moving.
    void Answer(const char* button) {
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap(button); }, 5)) << button;
        Stage.Run(0.5);
        Stage.Tap(button);
        Stage.Run(0.5);
    }
};

}

TEST_F(FallenParty, IsAskedAgainUntilThePlayerHasDecided) {
    Fall();
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/NoButton");
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/ProductItem/WantedCard");
    // Wanted keeps the purchases in the order they were asked for. The canceled one stays at 0, so
    // the second try below is at 1.
    World.Store.Fail(World.Store.Wanted.at(0), PurchaseError::UserCanceled);
    Answer("Notifications/OkButton");
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/ProductItem/WantedCard");
    World.Store.Complete(World.Store.Wanted.at(1));
    EXPECT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 10)) << State();
}

// What he found would be lost, so only the button itself gives it up.
TEST_F(FallenParty, KeepsItsQuestionHoweverItIsDismissed) {
    Fall();
    Stage.Run(0.5);
    EXPECT_THAT(Stage.TextOf("Dungeon.Death/Description"), testing::HasSubstr("all that you found is lost"));
    Stage.PressBack();
    Stage.TapAt({8, 8});                                                    // beside it
    Stage.Run(0.5);
    EXPECT_TRUE(IsAsked());
    Answer("Dungeon.Death/CancelButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 20)) << State();
}

TEST_F(FallenParty, CanBeGivenUpInTheMenu) {
    Fall();
    Answer("Dungeon.Death/UseCurrencyButton");
    // With the offer destroyed, neither it nor the question is on the screen, and the menu has to
    // be a way out all the same.
    Stage.World.Root.Search("NotEnoughGemsBattle")->Destroy();             // whatever has become of the question
    Answer("MenuButton/Button");
    Answer("Settings/HomeButton");
    Answer("Notifications/YesButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 10)) << State();
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
}

TEST_F(FallenParty, IsNotAskedOnceThePlayerHasLeft) {
    FallUnseenInTheMenu();
    Answer("Notifications/YesButton");
    bool wasAsked = false;
    // The condition remembers a question that shows even for one frame. In that case the wait ends
    // with true, and it is the EXPECT_FALSE below that fails.
    EXPECT_TRUE(Stage.RunUntil([&] { return (wasAsked |= IsAsked()) || IsOver(); }, 20)) << State();
    EXPECT_FALSE(wasAsked);
}

TEST_F(FallenParty, TakesItsQuestionAlongWhenThePlayerLeavesAsItComes) {
    FallUnseenInTheMenu();
    {
        // The pause lasts as long as hold, to the closing brace. The player's yes is given and the
        // question appears within it, so both are under way when the events flow again.
        auto hold = Hub->EventPump->Pause();                                // the rules hear of it a moment later
        Answer("Notifications/YesButton");
        ASSERT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 20)) << State();
    }
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 20)) << State();
    // One more second, in which a question left behind would still be seen above the main menu.
    Stage.Run(1);
    EXPECT_FALSE(IsAsked());
}

TEST_F(FallenParty, SeesWhatFelledItAndRisesForAnotherHand) {
    MeetBombs();
    // Another monster has to remain, or the first death would already win the room and there would
    // be no battle to rise for.
    ASSERT_GT(Game.BattleEngine()->LiveMonsters().size(), 1u);
    Kill(Game.BattleEngine()->LiveMonsters().front());
    ASSERT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 30)) << State();
    EXPECT_EQ(Health(), "0");
    EXPECT_THAT(State(), testing::Not(testing::HasSubstr("SpellCastEvent"))) << "It asks over the cast.";
    Answer("Dungeon.Death/UseCurrencyButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 10)) << State();
    Stage.Run(2);
    EXPECT_EQ(Health(), Format("{0}", Game.BattleEngine()->State().GetCombinedMaxHealth()));
    // A new hand can be dealt, and StandButton shows that it has been.
    Stage.Tap("DealButton/Button");
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("StandButton"); }, 5)) << State();
}

TEST_F(FallenParty, NoLongerPlaysByItself) {
    MeetGiants();
    Stage.Tap("AutoPlay/Button");
    // Nobody taps during this wait, as the battle plays itself from beginning to end. Hence the
    // long limit.
    ASSERT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 120)) << State();
    Answer("Dungeon.Death/UseCurrencyButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 10)) << State();
    // Three seconds without a touch. If the battle still played itself, the cards would be dealt
    // by then and DealButton gone.
    Stage.Run(3);
    EXPECT_TRUE(CanTap("DealButton/Button")) << "The player begins.";
}

TEST_F(FallenParty, LeavesTheGemsThatAreLeftAboveTheMenu) {
    MeetGiants();
    int32_t gems = Game.Player().Gems();
    Stage.Tap("AutoPlay/Button");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 120)) << State();
    Answer("Dungeon.Death/UseCurrencyButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 10)) << State();
    // Makes sure that rising has cost something. Otherwise the amount compared at the end would be
    // the old one and prove nothing.
    ASSERT_LT(Game.Player().Gems(), gems);
    Answer("MenuButton/Button");
    Answer("Settings/HomeButton");
    Answer("Notifications/YesButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 20)) << State();
    Stage.Run(2);
    EXPECT_EQ(Stage.TextOf("PlayerInfo/GemsAmount"), Format("{0}", Game.Player().Gems()));
}
