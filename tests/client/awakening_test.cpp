/*
 * Plays the client's screens by scripted taps to check two ways of giving up heroes: one replaces
 * a skill of a hero on the heroes page, the other makes a new hero at the altar. The shared base
 * finds and taps hero cards and asks the engine who is still owned, while a fixture for each
 * screen adds the way there. A test opens its screen first, chooses cards, confirms, and then
 * compares what the stage shows with what the engine holds. Time passes through the stage, so a
 * tap that needs a finished animation must be followed by a run.
 */
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/menu/navigation.h"
#include "client/shell/action_blocker.h"
#include "client/visuals/hero_layout.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;

namespace {

// The fixed ids in the tests, such as h15 or h16, refer to heroes of the "champion" state that is
// named here.
struct GivingUpHeroes : ScreenRun {
    GivingUpHeroes() : ScreenRun("champion") {}

    // Goes by the hero's id, since the cards themselves share a name. A hero without a card
    // throws, so the test ends there with his id in the message instead of going on with nothing.
    Platform::Object& Card(const std::string& list, const HeroId& hero) {
        for (auto& element : Stage.At(list).AllInChildren<Client::HeroElement>())
            if (element->HeroId() == hero) return element->Owner();
        throw std::invalid_argument(hero.StringValue() + " is not in the list.");
    }
    // Stage.Tap takes a path and not an object, so the card bears a name of its own during the
    // tap. It gets the old name back before time runs on, which keeps "Touched" unique for the
    // next tap. The second lookup throws if the tap has removed the card at once.
    void Tap(const std::string& list, const HeroId& hero) {
        Card(list, hero).Name = "Touched";
        Stage.Tap(list + "/Touched");
        Card(list, hero).Name = "Card";
        Stage.Run(0.3);
    }
    // An empty answer means that the overlay is off and the hero may be chosen.
    std::string WhyNot(const std::string& list, const HeroId& hero) {       // as the card says it
        auto& card = Card(list, hero);
        return card.Search("InactiveOverlay")->Active() ? card.Search("InUseText")->Get<Platform::Text>()->GetText() : "";
    }
    // Half a second passes after the tap. Where a test must act or look sooner, it calls Stage.Tap
    // itself.
    void Tap(const std::string& name) {
        Stage.Tap(name);
        Stage.Run(0.5);
    }
    // Gives the first hero of the kind and throws when none is owned, so the id must be taken
    // before that hero is given up.
    HeroId Own(const char* kind) { return Game.Player().HeroCollection().GetCollectedHeroes(HeroDataId(kind)).at(0); }
    bool IsOwned(const HeroId& hero) { return Game.Player().HeroCollection().HasHero(hero); }
    Hero& At(const HeroId& hero) { return Game.Metagame().HeroEngine->GetHero(hero); }
};

struct Altar : GivingUpHeroes {
    void Open() {                                                           // with the recipe of the light
        Begin();
        Stage.Run(0.5);
        Tap("SuperiorHeroesButton");
        Stage.Run(0.5);
        Tap("ElementTabs/LightButton");
    }
    // Leaves the sacrifice panel open. SelectSacrificesButton has to be tapped before another slot
    // can be filled or the hero crafted.
    void Choose(const char* slot, const std::vector<HeroId>& heroes) {
        Tap(std::string("SuperiorHeroes/MaterialSlots/") + slot + "/Hero");
        for (auto& hero : heroes) Tap(Sacrifices, hero);
    }
    const HeroDataId Made{"LightWren2"};
    const std::string Sacrifices = "SuperiorHeroes/SacrificePanel/SacrificeList";
    // Two for Slot1 and three for Slot2, which makes the five that the recipe asks for.
    const std::vector<HeroId> Twins{HeroId("h16"), HeroId("h17")}, Others{HeroId("h18"), HeroId("h19"), HeroId("h20")};
};

struct AwakenedSkills : GivingUpHeroes {
    // Needs the heroes page, so OpenHeroes or the way back from a hero comes first. The list is
    // scrolled and given time to rest, because a tap on a moving card could miss it. It ends with
    // the sacrifice panel open.
    void Open(const HeroId& hero) {                                         // from the heroes page to the choice for his first place
        Stage.At(Heroes).Get<Client::HeroCollectionList>()->ScrollToItem(hero, false);
        Stage.Run(2.2);
        Tap(Heroes, hero);
        Tap("HeroInfo/TabManager/Skills");
        Tap("SkillSlots/Slot01");
        Tap("AwakenPanel/AwakenSkillButton");
    }
    void OpenHeroes() {
        Begin();
        Stage.Run(0.5);
        Stage.Tap("Navigation/Heroes");
        Stage.Run(2);
    }
    const std::string Heroes = "MainMenuNavigation/MainContent/HeroList", Sacrifices = "AwakenSacrificePanel/SacrificeList";
};

}

// Follows one awakening through its revert: the skill must change and then be the old one again,
// while the sacrificed hero and the gold do not come back.
TEST_F(AwakenedSkills, AreReplacedAndTakenBack) {
    OpenHeroes();
    HeroId hero("h15"), dream = Own("Dream4");
    auto before = At(hero).GetAwakenSkillId(0);
    int32_t gold = Game.Player().Gold();
    Open(hero);
    EXPECT_EQ(Stage.TextOf("SelectedCount"), "0");
    Tap(Sacrifices, dream);
    EXPECT_EQ(Stage.TextOf("SelectedCount"), "1");
    Tap("AwakenSacrificePanel/AwakenButton");
    auto awakened = At(hero).GetAwakenSkillId(0);
    EXPECT_NE(awakened, before);
    EXPECT_FALSE(IsOwned(dream));
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::AwakenResult);

    Tap("AwakenResult/RevertButton");
    EXPECT_EQ(At(hero).GetAwakenSkillId(0), before);
    EXPECT_LT(Game.Player().Gold(), gold);                                  // the price stays paid
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::HeroInfo);
    for (int i = 0; i < 2; i++) {                                           // the panel, and the hero
        Stage.PressBack();
        Stage.Run(0.5);
    }
    // The list lay behind other windows when the hero was given up, so this checks that it has
    // dropped his card by the time it is seen again.
    EXPECT_TRUE(std::ranges::none_of(Stage.At(Heroes).AllInChildren<Client::HeroElement>(), [&](auto& card) { return card->HeroId() == dream; }));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

// The first hero's awakening could be reverted, and he keeps it. The second had no skill in that
// place, so his result offers neither a revert nor an old skill, and the first hero's skill must
// still be the kept one.
TEST_F(AwakenedSkills, OfAnotherHeroStayWhenThereIsNothingToTakeBack) {
    OpenHeroes();
    HeroId first("h15"), second("h1"), twin = Game.Metagame().HeroEngine->RewardHero(HeroDataId("FireBrakka2"), 1, HeroSource::Voucher, Econ());
    // A twin of level 30 is not given up at once: AwakenButton leads to a question, and YesButton
    // carries it out.
    At(twin).Level = 30;
    Open(first);
    Tap(Sacrifices, twin);
    Tap("AwakenSacrificePanel/AwakenButton");
    EXPECT_TRUE(IsOwned(twin)) << "He is of worth, and he is asked first.";
    Tap("YesButton");
    auto kept = At(first).GetAwakenSkillId(0);
    Stage.PressBack();                                                      // keeps it
    Stage.Run(0.5);
    for (int i = 0; i < 2; i++) {                                           // the panel, and the hero
        Stage.PressBack();
        Stage.Run(0.5);
    }
    Open(second);
    Tap(Sacrifices, Own("Dream4"));
    Tap("AwakenSacrificePanel/AwakenButton");
    EXPECT_TRUE(At(second).GetAwakenSkillState(0));
    EXPECT_FALSE(Stage.At("AwakenResult/RevertButton").Active());
    EXPECT_FALSE(Stage.At("AwakenResult/OldSkillInfo").Active());
    EXPECT_EQ(At(first).GetAwakenSkillId(0), kept);
}

TEST_F(AwakenedSkills, AreReadBeforeTheBackKeyKeepsThem) {
    OpenHeroes();
    Open(HeroId("h15"));
    Tap(Sacrifices, Own("Dream4"));
    // Stage.Tap lets no time pass, and RunUntil stops as soon as the result is open. The first
    // back press therefore comes before the player could have read it and must leave it open; the
    // second, half a second later, closes it.
    Stage.Tap("AwakenSacrificePanel/AwakenButton");
    auto isOpen = [&] { return Hub->ScreenHandler->CurrentWindowScreen() == ScreenType::AwakenResult; };
    ASSERT_TRUE(Stage.RunUntil(isOpen, 1));
    Stage.PressBack();                                                      // after which the old one would be gone for good
    Stage.Run(0.5);
    EXPECT_TRUE(isOpen());
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(isOpen());
}

TEST_F(AwakenedSkills, AreOutOfReachWhileTheirPanelFades) {
    OpenHeroes();
    Open(HeroId("h15"));
    Tap("AwakenSacrificePanel/CloseButton");
    // No time passes between these two taps, so the second one meets a panel that is just closing.
    // The second that follows is long enough for a wrongly opened sacrifice panel to show itself.
    Stage.Tap("AwakenPanel/CloseButton");
    Stage.Tap("AwakenPanel/AwakenSkillButton");
    Stage.Run(1);
    EXPECT_FALSE(Stage.At("AwakenSacrificePanel").Active());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(AwakenedSkills, SayWhoCannotBeGivenUp) {
    OpenHeroes();
    // This is a second hero of the kind Dream4. One of the two can be chosen and the other cannot,
    // so the refusal must come from the favourite mark and not from the kind.
    HeroId hero("h1"), favorite = Game.Metagame().HeroEngine->RewardHero(HeroDataId("Dream4"), 1, HeroSource::Voucher, Econ());
    Game.Metagame().HeroEngine->SetHeroFavorite(favorite);
    Open(hero);
    EXPECT_EQ(WhyNot(Sacrifices, Own("Dream4")), "");
    EXPECT_EQ(WhyNot(Sacrifices, favorite), "Favourite");
    EXPECT_EQ(WhyNot(Sacrifices, Own("Echo4")), "Needs a skill");           // nothing is there to grow
    EXPECT_EQ(WhyNot(Sacrifices, Own("FireBrakka1")), "Not with 2★");
    // A refused card must also ignore the tap, so the count stays at 0.
    Tap(Sacrifices, Own("Echo4"));
    EXPECT_EQ(Stage.TextOf("SelectedCount"), "0");
}

TEST_F(Altar, MakesAHeroOfOthers) {
    Open();
    Choose("Slot1", Twins);
    Tap("SacrificePanel/SelectSacrificesButton");
    Choose("Slot2", Others);
    EXPECT_EQ(WhyNot(Sacrifices, Twins[0]), "Chosen");                      // for the other place
    EXPECT_EQ(Stage.TextOf("SelectedSacrifices"), "3");
    Tap("SacrificePanel/SelectSacrificesButton");
    // Heroes of this kind may be owned already, so the test compares with the count before and
    // expects one more.
    size_t before = Game.Player().HeroCollection().GetCollectedHeroes(Made).size();
    Tap("SuperiorHeroes/CraftButton");
    EXPECT_TRUE(IsOwned(Twins[0])) << "They are of worth, and he is asked first.";
    Tap("YesButton");
    EXPECT_EQ(Game.Player().HeroCollection().GetCollectedHeroes(Made).size(), before + 1);
    EXPECT_FALSE(IsOwned(Twins[0]));
    Tap("SuperiorHeroes/HeroInfo");                                         // while the altar gives way to the hero
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));

    auto& result = Stage.At("SuperiorHeroesResult");
    ASSERT_TRUE(Stage.RunUntil([&] { return result.Active(); }));
    // The button stays locked while the result is being shown, and the seven seconds below let
    // that finish.
    EXPECT_FALSE(Stage.At("SuperiorHeroesResult/ConfirmButton").Get<Platform::Button>()->IsInteractable());
    Stage.Run(7);
    Tap("SuperiorHeroesResult/ConfirmButton");
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::SuperiorHeroes);
    EXPECT_EQ(Meta().Navigation->CurrentTab(), 2);                          // the altar stands in the hub
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Altar, LeadsToWhoeverIsMissing) {
    // The recipe is changed before the screen opens. It now asks for 2 + 2 + 1 = 5 heroes. Three
    // of the first kind and one for the last place are owned, so the text must say 4 and must not
    // count the three twice for the two equal places.
    auto& materials = Game.Configs().superiorHeroDatas.At(Made).Materials;
    materials.insert(materials.begin(), materials[0]);                      // two and two of a kind that he has three of
    materials[2].Count = 1;                                                 // who may be any of six
    Open();
    EXPECT_EQ(Stage.TextOf("HeroesSelectedProgressBar/Text"), "0/5 chosen, 4 with you");
    Tap("MaterialSlots/Slot1");
    Tap("SacrificePanel/FindButton");
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroFind));
}

TEST_F(Altar, HasRoomForAllWhoAreGivenUp) {
    HeroDataId kind("LightHale1");
    std::vector<HeroId> heroes;
    for (int i = 0; i < 10; i++) heroes.push_back(Game.Metagame().HeroEngine->RewardHero(kind, 1, HeroSource::Voucher, Econ()));
    auto& materials = Game.Configs().superiorHeroDatas.At(Made).Materials;
    // One place for ten heroes of one kind replaces the whole recipe, so the result has to lay out
    // ten cards in its row.
    materials.resize(1);
    materials[0].HeroDataId = kind;
    materials[0].Count = 10;
    Open();
    Choose("Slot1", heroes);
    Tap("SacrificePanel/SelectSacrificesButton");
    Tap("SuperiorHeroes/CraftButton");
    Stage.Run(8);
    auto& row = Stage.At("SuperiorHeroesResult/Sacrifices");
    // Without the right number of cards the loop below could pass by looking at too few, or at
    // none.
    ASSERT_EQ(row.ChildCount(), heroes.size());
    for (auto& card : row.Children()) {
        // The rectangle is in the row's own coordinates, so the card's world position is converted
        // before the two are compared.
        auto middle = row.ToLocal(card->Position());
        EXPECT_TRUE(row.Rect().Contains({middle.X, middle.Y}));
    }
}

TEST_F(Altar, ForgetsWhoWasChosenWhenItIsLeft) {
    Open();
    Choose("Slot1", Twins);
    Tap("SacrificePanel/SelectSacrificesButton");
    EXPECT_EQ(Stage.TextOf("Amount"), "2/2");
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    Tap("SuperiorHeroesButton");
    Tap("ElementTabs/LightButton");
    EXPECT_EQ(Stage.TextOf("Amount"), "0/2");
    // Nobody is chosen now, so the craft must be refused: the twins stay owned, and the blocker
    // must be off again, or the screen would go on ignoring input.
    Tap("SuperiorHeroes/CraftButton");                                      // the rules say who is missing
    EXPECT_TRUE(IsOwned(Twins[0]));
    EXPECT_FALSE(Hub->ActionBlocker->IsOn());
}
