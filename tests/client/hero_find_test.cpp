/*
 * Checks the window that tells where a hero can be found. One test walks through it on the screen:
 * it reads the rows for two heroes, follows their buttons to the map and to the summon page, and
 * looks at a locked place. The other asks SearchHero directly, without the window, about the
 * heroes that evolving consumes.
 */
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_search.h"
#include "engine/config/hero_data.h"
#include "platform/ui/text.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct HeroPlaces : ScreenRun {
    // Reads one named text out of each active row; inactive rows are skipped. The part must exist
    // in each active row, since the search result is used unchecked.
    std::vector<std::string> Rows(std::string_view part) {                  // from above
        std::vector<std::string> texts;
        for (auto& row : Stage.At("SourcesList/Content").Children())
            if (row->Active()) texts.push_back(row->Search(part)->GetOrAdd<Qor::Platform::Text>().GetText());
        return texts;
    }
    void Find(const std::string& hero) {
        Meta().HeroFindClient->OpenHeroFind(HeroDataId(hero));
        Stage.Run(1);
    }
};

}

TEST_F(HeroPlaces, ANearPlaceLeadsThere) {
    Begin();
    Stage.Tap("HeroCodexButton");
    Stage.Run(1);
    Find("WaterPell2");                                                     // no dungeon has him
    EXPECT_THAT(Rows("Caption"), ElementsAre("Rare summon", "Altar", "Evolve"));
    Find("FireBrakka1");                                                    // the same window shows another hero
    auto places = Rows("Description");
    // Stops the test before the first two entries and the row at index 1 are read from a list that
    // is too short.
    ASSERT_GT(places.size(), 4u);
    EXPECT_THAT(std::vector(places.begin(), places.begin() + 2), ElementsAre("Two to four stars", "Charred Gate, Emberwood (Normal)"));
    EXPECT_EQ(Rows("Caption")[1], "Dungeon (Fire Skeleton)");                  // the map shows him so
    // These are all children, active or not, whereas Rows leaves the inactive ones out.
    auto rows = Stage.At("SourcesList/Content").Children();
    EXPECT_TRUE(rows[1]->Search("GoButton")->Active());
    auto locked = std::ranges::find_if(rows, [](auto& row) { return row->Search("LockedOverlay")->Active(); });
    ASSERT_NE(locked, rows.end());                                          // but an aim
    EXPECT_FALSE((*locked)->Search("GoButton")->Active());
    Stage.Tap(*rows[1]->Search("GoButton"));
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Map);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None) << "neither this window nor the codex below it";
    Find("WaterPell2");
    // The first row is the rare summon, so its button leads to the summon page.
    Stage.Tap("SourcesList/GoButton");
    Stage.Run(1);
    EXPECT_TRUE(Stage.At("SummonPage").Active());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroPlaces, WhoeverEvolvesFindsWhatHeNeeds) {
    Begin();
    for (auto& [id, hero] : Game.Configs().heroes)
        for (auto& material : hero.EvolveMaterials)
            if (!material.HeroDataId.IsEmpty())
                EXPECT_THAT(Qor::Client::SearchHero(Game, material.HeroDataId), Not(IsEmpty())) << material.HeroDataId.StringValue();
}
