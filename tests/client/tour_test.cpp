#include "tests/support/tour.h"

// A few screens at a time, so that they can be visited side by side. TOUR_DIR=/tmp/tour writes a picture of each; tools/tour sets it.
struct ATour : testing::TestWithParam<size_t> {
    static constexpr size_t AtATime = 8;
};

TEST_P(ATour, LeadsToEveryScreenAndBack) {
    std::string folder = std::getenv("TOUR_DIR") ? std::getenv("TOUR_DIR") : "";
    if (std::getenv("TOUR_TALL")) ScreenRun::Display = {590, 1050};
    auto& stops = WholeTour();
    size_t first = GetParam() * AtATime;
    std::unique_ptr<Tour> tour;
    for (size_t i = first; i < std::min(first + AtATime, stops.size()); i++) {
        if (!tour || tour->Player != stops[i].Player) {
            tour.reset();
            tour = std::make_unique<Tour>(stops[i].Player);
            tour->Begin();
            tour->Stage.Run(1.2);
        }
        EXPECT_EQ(tour->Visit(stops[i], folder), "");
    }
}
INSTANTIATE_TEST_SUITE_P(OfTheGame, ATour, testing::Range(size_t(0), (WholeTour().size() + ATour::AtATime - 1) / ATour::AtATime));
