#include "engine/foundation/language.h"
#include "tests/support/tour.h"

#include <cmath>

using namespace Qor;

// TOUR_DIR=/tmp/tour writes a picture of each screen, TOUR_LANGUAGE=French in another language; tools/tour sets them.
struct ATour : testing::TestWithParam<size_t> {};

TEST_P(ATour, LeadsToEveryScreenAndBack) {
    std::string folder = std::getenv("TOUR_DIR") ? std::getenv("TOUR_DIR") : "";
    if (std::getenv("TOUR_TALL")) ScreenRun::Display = {590, 1280};
    if (auto* language = std::getenv("TOUR_LANGUAGE")) TestCallbacks::SpokenLanguage = int32_t(ParseMember<Engine::SystemLanguage>(language));
    auto& stops = WholeTour().at(GetParam());
    Tour tour(stops.front().Player);
    tour.Begin();
    tour.OpenStore();
    tour.Stage.Run(1.5);                                                    // the client asks for it each second
    if (folder.empty()) tour.Stage.World.Poll.Add([&tour] { tour.LineIsDown = std::fmod(tour.Stage.World.Time.Real, 3) < 2; });       // answers come late
    for (auto& stop : stops) EXPECT_EQ(tour.Visit(stop, folder), "");
}
INSTANTIATE_TEST_SUITE_P(OfTheGame, ATour, testing::Range(size_t(0), WholeTour().size()));
