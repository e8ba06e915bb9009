/*
 * Checks the hero filter at two levels: the search language alone, run against a player's
 * collection, and the filter panel as a player taps it on the heroes screen. The search cases
 * build a HeroFilterData by hand and need no screen. The panel cases share a fixture that opens
 * the panel and keeps a pointer to its HeroFilter, so that they can compare what the list shows
 * with what the filter holds. Together they cover clearing, switching between kept filters, and
 * the separation from the fusion panel's filter.
 */
#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/hero_filter.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/options/settings_client.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/ui/input.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

TEST(HeroSearches, FindWhatTheyAskFor) {
    TestGame game;
    auto& own = game.Player().HeroCollection();
    // Turns a search text into one string to compare: "refused" when Parse yields nothing, else
    // the first word of each hero's name that passes, each followed by a space, in the order of
    // CollectedHeroes. A name is cut at its first space or comma; without either, find_first_of
    // gives npos and substr keeps the whole name.
    auto found = [&](std::string_view text) {
        HeroFilterData data{.Search = HeroSearch::Parse(text, 65, 21)};
        if (!data.Search) return std::string("refused");
        std::string names;
        for (auto& id : own.CollectedHeroes()) {
            auto name = game.Metagame().HeroEngine->GetHero(id).Name();
            if (data.Passes(game.Metagame(), id)) names += name.substr(0, name.find_first_of(" ,")) + " ";
        }
        return names;
    };
    // An empty result and a refusal are different outcomes: "stars:9" is understood and matches
    // nobody, while "level:5" is not accepted, although "level:1,1" is. The map runs through its
    // keys in sorted order, and a text entered twice would keep just one expectation.
    for (auto& [text, names] : std::map<std::string, std::string>{
             {"cinder lord", "Brakka "},
             {"!name:fire&epic", "Brakka Nerissa Wren "},
             {"element:fire_STARS:3", "Sorrel Fire Fire "},
             {"!element:fire & level:30+", "Nerissa Oakhart Wren Nyx "},
             {"element:!fire&levels:20-30", "Oakhart Marlo "},
             {"level:-12&size:2-9", "Bramble "},
             {"traits:melee,!shadow&!alignment:balanced", "Oakhart Korg "},
             {"stars:!3,!4", "Marlo Bramble "},
             {"stars:2&stars:-1", ""},                                      // the last of a kind counts
             {"extra", "Fire Fire "},
             {"!runeslot:1&!keyword:extra&level:1,1", "Fire Dream "},
             {"runeslot:1-5", ""},
             {"name:nobody", ""},
             {"name:wren,,&&", "Wren "},
             {"index:5&wren", "Wren "},
             {"level:5", "refused"},
             {"stars:9", ""},
             {"stars:1,,2", "refused"},
             {"stars:5 element:fire", "refused"},
             {"level:-", "refused"},
             {"level:+5", "refused"},
             {"colour:red", "refused"},
             {"stars:", "refused"}})
        EXPECT_EQ(found(text), names) << text;
}

namespace {

struct HeroFilters : ScreenRun {
    HeroFilter* Filter = nullptr;
    void Open() {
        Begin();
        // The setting is a plain field, so its change has to be announced by hand, and both happen
        // before the heroes screen is opened.
        Meta().SettingsClient->AdvancedFiltering = true;
        Meta().SettingsClient->AdvancedFilteringChanged();
        Stage.Tap("Navigation/Heroes");
        Stage.Run(1);
        Stage.Tap("HeroFilterButton");
        Stage.Run(0.5);
        Filter = &*Stage.At("HeroFilterPanel").Get<HeroFilter>();
    }
    void Tap(std::string_view name) {
        Stage.Tap(name);
        Stage.Run(0.3);
    }
    // Counts the elements whose source holds exactly a HeroId. Elements made from another type are
    // left out, so the result is a number of heroes and not of rows.
    int64_t Shown() {
        auto isHero = [](auto& element) { return element->source.type() == typeid(HeroId); };
        return std::ranges::count_if(Stage.At("MainMenuNavigation/MainContent/HeroList").Get<HeroCollectionList>()->GetElements(), isHero);
    }
};

}

TEST_F(HeroFilters, HideHeroesUntilTheyAreCleared) {
    Open();
    Tap("HeroFilterPanel/ElementFire");
    Tap("HeroFilterPanel/Star2");
    EXPECT_EQ(Shown(), 6);
    // A second tap on the same button takes its condition back.
    Tap("HeroFilterPanel/ElementFire");
    Tap("HeroFilterPanel/Star2");
    EXPECT_TRUE(Filter->NoFilter());

    // A copy from the time when the filter is empty, to prove that a range typed as a search
    // doesn't end up in the filter's own Level.
    auto level = Filter->FilterData().Level;
    Tap("HeroFilterPanel/Search");
    Stage.World.The<Platform::Input>().Type("level:-20");
    Tap("HeroFilterPanel/LevelMax");                                        // it shows the 20 of the search, and is left as it is
    Tap("HeroFilterPanel/MaxLevelOnly");
    EXPECT_EQ(Filter->FilterData().Level, level);
    Stage.PressBack();                                                      // closes the filter alone
    Stage.Run(0.5);
    Tap("HeroFilterButton");
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    Stage.Tap("Navigation/Heroes");                                         // whose filter was left open
    Stage.Run(1);
    Tap("FilteredCount");
    Tap("YesButton");
    EXPECT_TRUE(Filter->NoFilter());
    EXPECT_EQ(Shown(), 13);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroFilters, AreKeptBesideEachOther) {
    Open();
    Tap("HeroFilterPanel/Normal");
    Tap("HeroFilterPanel/Search");
    auto& input = Stage.World.The<Platform::Input>();
    input.Type("fire");
    input.PressKey(Platform::Key::Enter);
    Stage.Run(0.3);
    EXPECT_EQ(Shown(), 3);
    auto choose = [&](std::string_view filter) {
        Tap("FilterSelectionDropdown");
        Tap(Format("DropdownList/{0}", std::string(filter)));
    };
    choose("Filter 2");
    EXPECT_TRUE(Filter->NoFilter());
    // The star is set in Filter 2 alone, so Filter 1 must list the same 3 heroes as before.
    Tap("HeroFilterPanel/Star3");
    choose("Filter 1");
    EXPECT_EQ(Shown(), 3);

    Tap("HeroFilterPanel/Search");
    input.Type(":::");                                                      // the last good search goes on
    input.PressKey(Platform::Key::Enter);
    Stage.Run(0.3);
    EXPECT_TRUE(Stage.At("HeroFilterPanel/InvalidSearch").Active());
    EXPECT_EQ(Shown(), 3);
    choose("Filter 2");
    choose("Filter 1");                                                     // that text is kept as well
    EXPECT_TRUE(Stage.At("HeroFilterPanel/InvalidSearch").Active());
    Tap("HeroFilterPanel/ResetButton");
    Tap("HeroFilterPanel/Search");
    // Blanks alone count as no search.
    input.Type("  ");
    input.PressKey(Platform::Key::Enter);
    EXPECT_TRUE(Filter->NoFilter());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroFilters, BelongToOneListAlone) {
    Open();
    Tap("HeroFilterPanel/Normal");
    Meta().HeroInfo->OpenHeroInfo(Game.Player().HeroCollection().CollectedHeroes().front(), {});
    // The second round would find whatever the first had stored. LoadFilters reads the heroes
    // list's filter anew, and it would come back empty if the fusion panel had written over it.
    for (int32_t time : {1, 2}) {
        Meta().FusionClient->OpenFusePanel();
        Stage.Run(0.3);
        EXPECT_TRUE(Stage.At("FuseFilterPanel").Get<HeroFilter>()->NoFilter()) << time;
        Filter->LoadFilters();
        EXPECT_FALSE(Filter->NoFilter()) << time;
    }
}
