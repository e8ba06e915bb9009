/*
 * Follows heroes through evolving, training and being given away, from their details to the result
 * screens. Growth supplies the steps: Open shows a hero's details, Choose picks free cards from a
 * list, and TrainWith and EvolveTorvin build on both. The tests compare what the screens show with
 * the rules' own heroes, whose number tells whether somebody was really given away. Giving away a
 * hero of worth opens a question first, so those tests must answer it or back out before they go
 * on.
 */
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/options/settings_client.h"
#include "client/visuals/hero_layout.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct Growth : PlayedBattle {
    Growth() : PlayedBattle("champion") {}

    // Of several heroes of this kind, the last in the collection is taken, as the search doesn't
    // stop at the first. Begin is called here, so a test opens one hero only.
    HeroId Open(const std::string& kind) {                                  // the details of one of them
        Begin();
        Stage.Tap("Navigation/Heroes");
        Stage.Run(1);
        HeroId hero;
        for (auto& id : Game.Player().HeroCollection().CollectedHeroes())
            if (Hero(id).HeroDataId == HeroDataId(kind)) hero = id;
        Meta().HeroCollection->HandleHeroClick(hero, false);                // his card is somewhere below
        Stage.Run(1);
        return hero;
    }
    // The method hides the type of the same name within this struct, hence the full name of the
    // type.
    const Qor::Engine::Hero& Hero(const HeroId& id) { return Game.Metagame().HeroEngine->GetHero(id); }
    std::string Read(std::string_view part) { return Stage.At(part).GetOrAdd<Qor::Platform::Text>().GetText(); }
    int32_t Heroes() { return Game.Player().HeroCollection().CollectedHeroCount(); }
    void Choose(const std::string& list, size_t count) {                    // the first who are free
        // A card counts as free if it has an overlay and the overlay is off; cards without one are
        // passed over. The count stops at 0, and the check at the end fails if there were too few
        // free cards.
        for (auto& card : Stage.At(list + "/Content").Children()) {
            auto hold = card->Search("InactiveOverlay");
            if (count == 0 || !hold || hold->Active()) continue;
            // Tap finds its target by name, so the card bears a unique one for just this tap.
            card->Name = "Chosen";
            Stage.Tap("Chosen");
            card->Name = "";
            count--;
            Stage.Run(0.1);
        }
        EXPECT_EQ(count, 0u);
    }
    // Leaves the stage right after the fusion button, where a question may be open; the caller has
    // to answer it.
    void TrainWith(size_t others) {                                         // whose details are open
        Stage.Tap("HeroInfo/LevelUpButton");
        Stage.Run(0.5);
        Choose("FusePanel/SacrificeHeroes", others);
        Stage.Tap("FusionButton");
        Stage.Run(0.5);
    }
    void EvolveTorvin() {                                                   // whose details are open
        Stage.Tap("HeroInfo/TabManager/Evolve");
        Stage.Run(0.5);
        // The first slot takes one hero and the second two, so three are gone after evolving.
        for (int32_t material : {1, 2}) {
            Stage.Tap(Qor::Format("EvolvePage/Slot{0}", material));
            Stage.Run(0.5);
            Choose("EvolveSacrificePanel/SacrificeList", size_t(material));
            Stage.Tap("EvolveSacrificePanel/SelectSacrificesButton");
            Stage.Run(0.5);
        }
        // The notice must vanish once both slots are full, or the button below would do nothing.
        EXPECT_FALSE(Stage.At("EvolveUnavailable").Active());
        Stage.Tap("EvolveButton");
        Stage.Run(0.5);
    }
};

}

TEST_F(Growth, AHeroEvolvesAndIsShownAgain) {
    auto hero = Open("FireTorvin1");
    int32_t before = Heroes();
    // The marker on the tab tells that this hero can evolve already.
    EXPECT_TRUE(Stage.At("HeroInfo/TabManager/Evolve/Marker").Active());
    EvolveTorvin();
    EXPECT_EQ(Hero(hero).HeroDataId, HeroDataId("FireTorvin2"));
    EXPECT_EQ(Heroes(), before - 3);
    // Only a button that is both shown and within reach fails here.
    EXPECT_FALSE(CanTap("HeroEvolveResult/OKButton") && Stage.At("HeroEvolveResult/OKButton").Shown());
    EXPECT_FALSE(Stage.At("HeroEvolveResult/HeroPortrait").Shown());        // the new form is a surprise
    Stage.Tap("HeroEvolveResult/Background");                               // a touch hurries
    Stage.Run(0.5);
    Stage.Tap("HeroEvolveResult/OKButton");
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
    EXPECT_THAT(Read("HeroInfo/HeroName"), HasSubstr("Furnace Knight"));
}

TEST_F(Growth, TheNextFormCoversNoButton) {
    Open("FireTorvin1");
    Stage.Tap("HeroInfo/TabManager/Evolve");
    Stage.Run(0.5);
    auto& next = Stage.At("HeroInfo/Next");
    // Tries four points, a fifth of the way in from each side. The first thing hit at each must
    // belong to the picture of the next form, or something else lies on top of it.
    for (float x : {0.2f, 0.8f})
        for (float y : {0.2f, 0.8f}) {
            // From a share of the rectangle to the world, and in the next line on to pixels, which
            // is what the input asks for.
            auto point = next.ToWorld(next.Rect().Min + next.Rect().Size * Qor::Platform::Vec2(x, y));
            auto hits = Stage.World.The<Qor::Platform::Input>().HitsAt(Stage.World.The<Qor::Platform::Screen>().PixelsOf(next.Layer(), point));
            EXPECT_TRUE(!hits.empty() && hits[0]->IsBelow(next)) << "at " << x << ", " << y;
        }
}

TEST_F(Growth, WhoHasGoneIsNoLongerChosen) {
    Open("FireTorvin1");
    Stage.Tap("HeroInfo/TabManager/Evolve");
    Stage.Run(0.5);
    Stage.Tap("EvolvePage/Slot2");
    Stage.Run(0.5);
    std::vector<HeroId> all;
    auto& list = Stage.At("EvolveSacrificePanel/SacrificeList/Content");
    // Collected before the sale, as the list may look different afterwards.
    for (auto& card : list.AllInChildren<Qor::Client::HeroElement>()) all.push_back(card->HeroId());
    Choose("EvolveSacrificePanel/SacrificeList", 2);
    Stage.Tap("EvolveSacrificePanel/SelectSacrificesButton");
    Stage.Run(0.5);
    EXPECT_EQ(Read("EvolvePage/Slot2/Amount"), "2/2");
    // Sells past the screen, directly in the rules. The page must drop the two chosen heroes by
    // itself, or it would offer to evolve with heroes who are gone.
    EXPECT_TRUE(Game.Metagame().FusionEngine->TrySellHeroes(all));          // all who may go
    Stage.Run(0.5);
    EXPECT_EQ(Read("EvolvePage/Slot2/Amount"), "0/2");
}

TEST_F(Growth, TheBackKeyHurriesANewFormBeforeItLeaves) {
    Open("FireTorvin1");
    EvolveTorvin();
    // The first press only ends the show, so the result stays open with its portrait; the second
    // leaves it.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::HeroEvolveResult);
    EXPECT_TRUE(Stage.At("HeroEvolveResult/HeroPortrait").Shown());
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
}

TEST_F(Growth, OthersGiveAHeroTheirExperience) {
    auto hero = Open("NatureBramble1");
    int32_t before = Heroes(), level = Hero(hero).Level;
    TrainWith(2);
    // Cuts off the six characters of the word and its space; stoi then reads the digits and stops
    // at whatever follows them.
    int32_t promised = std::stoi(Read("FusePanel/NewLevel").substr(std::string("Level ").size()));
    Stage.Tap("Notifications/YesButton");                                   // they are the best who are free
    Stage.Run(1);
    EXPECT_EQ(Heroes(), before - 2);
    Stage.Tap("HeroFusionResult/MagicCircle");                              // five times as fast from now on
    EXPECT_EQ(Stage.World.Time.Scale, 5);
    // The tap's speed must not outlast the circle, or everything after it would run five times too
    // fast as well.
    ASSERT_TRUE(Stage.RunUntil([&] { return !Stage.At("CircleStage").Active(); }, 3));
    EXPECT_EQ(Stage.World.Time.Scale, 1);
    Stage.Run(0.1);
    Stage.Tap("HeroFusionResult/Background");
    Stage.Run(0.2);
    EXPECT_EQ(Read("HeroFusionResult/Level"), Qor::Format("Level {0}/{1}", Hero(hero).Level, Hero(hero).GetMaxLevel()));
    EXPECT_GT(promised, level);
    // The panel promises the least that training brings, so the level may end up above it but not
    // below.
    EXPECT_GE(Hero(hero).Level, promised) << "luck may bring more";
    Stage.Tap("HeroFusionResult/OKButton");
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Growth, WhoeverIsOfWorthIsGivenAwayAfterAQuestion) {
    Open("NatureBramble1");
    int32_t before = Heroes();
    TrainWith(1);                                                           // the best comes first
    // Backing out of the question must leave everybody in place. The choice survives it, so the
    // fusion button can be tapped again right away.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_EQ(Heroes(), before);
    Stage.Tap("FusionButton");
    Stage.Run(0.5);
    Stage.Tap("Notifications/YesButton");
    Stage.Run(0.5);
    EXPECT_EQ(Heroes(), before - 1);

    auto seed = Game.Metagame().HeroEngine->RewardHero(HeroDataId("hero49"), 1, HeroSource::Voucher, Econ());
    // IsAsked tells whether a question must come before this hero goes at this level. h22 goes
    // unasked at level 1 but not at 20, while h10 goes unasked even at 20, so the level alone
    // doesn't decide.
    struct Case { const char* Hero; int32_t Level; bool IsAsked; };
    // Only the first row names its type, which is enough for the whole list; the other rows are
    // plain braces.
    for (auto& [id, level, isAsked] : {Case{"h22", 1, false}, {"h22", 20, true}, {"h10", 20, false}, {"h16", 1, true},
                                       {"h5", 1, false}, {"h6", 3, false}, {"h9", 15, true},             // the first of these fights, and is weaker now
                                       {"h12", 1, true}, {"h13", 1, true},                               // needed to evolve and to awaken
                                       {seed.StringValue().c_str(), 1, false}}) {                        // newcomers sell these all the time
        auto& hero = Game.Metagame().HeroEngine->GetHero(HeroId(id));
        // Written into the player's real hero, so the levels set here still hold for the questions
        // after the loop.
        hero.Level = level;
        bool isGiven = false;
        // Without a question the callback has run by the time of the check; with one it waits for
        // an answer that never comes.
        Meta().Dialogs->AskToGiveAway({hero.Id}, [&] { isGiven = true; });
        Stage.Run(0.5);
        EXPECT_EQ(isGiven, !isAsked) << hero.Name();
        // No dialog has opened, so there is none to close, and a press of the back key would hit
        // the screen below.
        if (!isAsked) continue;
        EXPECT_THAT(Read("Notifications/Description"), HasSubstr(hero.Name()));
        Stage.PressBack();
        Stage.Run(0.5);
    }
    // h5 alone went unasked above and h16 did not. Together they bring one question, which names
    // h16 and counts h5 as one more.
    Meta().Dialogs->AskToGiveAway({HeroId("h5"), HeroId("h16")}, [] {});
    Stage.Run(0.5);
    EXPECT_THAT(Read("Notifications/Description"), HasSubstr("+1")) << "who isn't named goes, too";
    Stage.PressBack();
    Stage.Run(0.5);
    auto& runes = Game.Player().Runes();
    // Only the rarities differ on purpose: the epic rune is the reason to ask, and the common one
    // is merely counted along.
    runes[0]->Rarity = RuneRarity::Epic;
    runes[1]->Rarity = RuneRarity::Common;
    Meta().Dialogs->AskToGiveAway({}, [] {}, {runes[0]->Id(), runes[1]->Id()});
    Stage.Run(0.5);
    EXPECT_THAT(Stage.TextOf("RuneName"), HasSubstr("2"));                  // likewise
    Stage.PressBack();
    Stage.Run(0.5);
    // The hero alone would go unasked; the rune brings the question, so the rune is named and the
    // hero is the one more.
    Meta().Dialogs->AskToGiveAway({HeroId("h5")}, [] {}, {runes[0]->Id()});
    Stage.Run(0.5);
    EXPECT_THAT(Read("Notifications/Description"), AllOf(HasSubstr("Rune of"), HasSubstr("+1")));
    Stage.PressBack();
    Stage.Run(0.5);
    bool areGiven = false;                                                  // as many as somebody may sell at once
    // The same hero sixty times is enough here, since only the height of the dialog matters: it
    // must stay below the canvas's.
    Meta().Dialogs->AskToGiveAway(std::vector(60, HeroId("h16")), [&] { areGiven = true; });
    Stage.Run(0.5);
    EXPECT_LT(Stage.At("Notifications/Content").Rect().Size.Y, Hub->DialogCanvas.Rect().Size.Y) << "the answers are in sight";
    Stage.Tap("Notifications/YesButton");
    // Checked without a frame in between, so the answer must call back during the tap itself.
    EXPECT_TRUE(areGiven);
}

TEST_F(Growth, WhoeverCouldAwakenAnotherTrainsNobodyUnasked) {
    Open("NatureBramble1");
    int32_t before = Heroes();
    Stage.Tap("HeroInfo/LevelUpButton");
    Stage.Run(0.5);
    auto& list = Stage.At("FusePanel/SacrificeHeroes");
    for (HeroId hero : {HeroId("h16"), HeroId("h13")}) {                    // a twin, and a dream further down
        // Scrolls without a tap, because a card further down can't be touched until it is in view.
        list.Get<Qor::Client::HeroCollectionList>()->ScrollToItem(hero, false);
        Stage.Run(0.5);
        // Done anew after each scroll, by the hero each card shows at that moment, so the tap
        // below finds the right one by its id.
        for (auto& card : list.AllInChildren<Qor::Client::HeroElement>()) card->Owner().Name = card->HeroId().StringValue();
        Stage.Tap(hero.StringValue());
    }
    Stage.Tap("FusionButton");
    Stage.Run(0.5);
    EXPECT_EQ(Heroes(), before);
    // One text has to name both heroes and give the reason; a second question would leave the
    // count below unchanged.
    EXPECT_THAT(Read("Notifications/Description"), AllOf(HasSubstr("Dream"), HasSubstr("Wren"), HasSubstr("could awaken")));
    Stage.Tap("Notifications/YesButton");
    Stage.Run(0.5);
    EXPECT_EQ(Heroes(), before - 2) << "after one question";
}

TEST_F(Growth, AFilterLeavesFewToChooseFrom) {
    Open("FireTorvin1");
    // Set directly instead of through the options, and before the list opens, so that the filter's
    // button is there to tap.
    Meta().SettingsClient->AdvancedFiltering = true;
    Stage.Tap("HeroInfo/TabManager/Evolve");
    Stage.Run(0.5);
    Stage.Tap("EvolvePage/Slot2");
    Stage.Run(0.5);
    Stage.Tap("EvolveSacrificePanel/FilterButton");
    Stage.Run(0.5);
    Stage.Tap("EvolveFilterPanel/Others");
    Stage.PressBack();                                                      // closes the filter alone
    Stage.Run(0.5);
    // The count of those filtered out can be tapped itself, and it leads to a question.
    Stage.Tap("SacrificeList/FilteredCount");
    Stage.Run(0.5);
    Stage.Tap("Notifications/YesButton");
    Stage.Run(0.5);
    // Passes only if two free cards are in the list after the answer, as Choose fails when it
    // finds fewer.
    Choose("EvolveSacrificePanel/SacrificeList", 2);
}
