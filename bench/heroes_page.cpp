// What a frame costs without drawing while a finger scrolls a thousand heroes, or a thousand runes.
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/ui/input.h"
#include "tests/support/screen_run.h"

#include <benchmark/benchmark.h>

using namespace Qor::Engine;

namespace {

constexpr double frameSeconds = 1.0 / 60;

struct HeroesPage : ScreenRun {
    HeroesPage() : ScreenRun("champion") {
        Begin();
        auto heroes = Game.Player().HeroCollection().CollectedHeroes();
        // Whole rounds of the configured heroes are added, so the count may pass 1,000 and is cut
        // afterwards. Levels go round from 1 to 20 with the size: at 45 heroes the next one gets
        // level 6. At least one hero must be configured for the loop to end.
        while (heroes.size() < 1000)
            for (auto& [id, data] : Game.Configs().heroes) heroes.push_back(Game.Metagame().HeroEngine->CreateHero(id, int32_t(heroes.size() % 20) + 1));
        heroes.resize(1000);
        Game.Player().HeroCollection().SetCollectedHeroes(heroes);
        // The page is opened only after the collection is in place, so it is built with the full
        // thousand.
        Stage.Tap("Navigation/Heroes");
        Stage.Run(2);
    }
    // The test base class demands a body; an empty one lets the page be created as a plain object.
    void TestBody() override {}
};

struct RunesPage : ScreenRun {
    RunesPage() : ScreenRun("champion") {
        Begin();
        while (Game.Player().Runes().size() < 1000) {
            auto number = int32_t(Game.Player().Runes().size());
            // Rarities go round from 1 to 6: rune 13 gets 2.
            auto rune = std::make_shared<Rune>(Game.Metagame(), RuneRarity(1 + number % 6), RuneQuality::Normal, RuneSetStat::Health);
            Game.Player().GiveRune(rune, {});
        }
        // The order matters: each tap leads to where the next button is, with a second for the
        // screen to follow.
        for (auto* button : {"TinkererButton", "Tinkerer/TabManager/Runes", "RunesTab/InventoryButton"}) {
            Stage.Tap(button);
            Stage.Run(1);
        }
    }
    void TestBody() override {}
};

// At the given speed in units a frame.
template<class Page>
void Scroll(benchmark::State& state) {
    Page page;
    Qor::Platform::World& world = page.Stage.World;
    auto& input = world.The<Qor::Platform::Input>();
    constexpr float low = 200, high = 450;
    float finger = low, step = float(state.range(0));
    input.Press({300, finger});
    for (auto _ : state) {
        finger += step;
        // At 60 units the fifth step reaches 500 and starts a new stroke, at 10 the 26th with 460.
        // Release and press each get a frame of their own, outside the measured time.
        if (finger > high) {                                                // the next stroke
            state.PauseTiming();
            input.Release({300, finger});
            page.Stage.Frame();
            finger = low;
            input.Press({300, finger});
            page.Stage.Frame();
            state.ResumeTiming();
        }
        input.Move({300, finger});
        page.Stage.World.Frame(frameSeconds);
    }
}
// A fixed count keeps the distance scrolled the same in every run and spares building the costly
// page again while the library looks for a count.
BENCHMARK(Scroll<HeroesPage>)->Arg(0)->Arg(10)->Arg(60)->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK(Scroll<RunesPage>)->Arg(0)->Arg(10)->Arg(60)->Iterations(600)->Unit(benchmark::kMicrosecond);

// After a change all heroes are listed and ordered again.
void Refresh(benchmark::State& state) {
    HeroesPage page;
    for (auto _ : state) {
        // The heroes stay as they are; the announcement alone sets off the work. It is timed
        // together with the frame that follows.
        page.Meta().HeroesChanged();
        page.Stage.World.Frame(frameSeconds);
    }
}
BENCHMARK(Refresh)->Iterations(100)->Unit(benchmark::kMicrosecond);

}
