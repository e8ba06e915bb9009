/*
 * Drives the pump by hand, with a queue in place of the rules and a clock that moves only when a
 * test moves it. A pass polls events and reacts to them; Shown records the order of the reactions
 * together with what routines write. Step returns true when the pass has to wait for something and
 * false when it is done, so a test can look in between.
 */
#include "client/shell/event_pump.h"
#include "engine/messages/event.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using testing::ElementsAre;

struct Told : Engine::GameEvent {
    explicit Told(int32_t number, int32_t priority = 0) : Number(number), Urgency(priority) {}
    int32_t Priority() const override { return Urgency; }
    int32_t Number, Urgency;
};
struct Awaited : Engine::GameEvent {};

// Rules that have much to tell, and a clock that a test moves.
struct EventPumpTest : testing::Test {
    std::deque<std::shared_ptr<Engine::GameEvent>> Rules;
    std::vector<int32_t> Shown;                                             // numbers of the events, and what routines add
    std::chrono::steady_clock::time_point Time;
    std::function<void(int32_t)> OnShown = [](int32_t) {};
    // The callbacks use the members above, so the pump is declared last and destroyed first.
    EventPump Pump{{.Poll = [this] { return Poll(); }, .React = [this](auto& event) { React(*event); }, .Finish = [](auto&) {}}};

    EventPumpTest() { Pump.Now = [this] { return Time; }; }
    std::shared_ptr<Engine::GameEvent> Poll() {
        if (Rules.empty()) return nullptr;
        auto event = Rules.front();
        Rules.pop_front();
        return event;
    }
    void React(const Engine::GameEvent& event) {
        auto* told = dynamic_cast<const Told*>(&event);
        // An event that is not Told, such as Awaited, is recorded as -1.
        Shown.push_back(told ? told->Number : -1);
        OnShown(Shown.back());
    }
    void Tell(int32_t first, int32_t last) {
        for (; first <= last; first++) Rules.push_back(std::make_shared<Told>(first));
    }
    size_t Frame() {                                                        // how many events it takes
        size_t before = Shown.size();
        for (auto pass = Pump.Pass(); pass.Step();) ADD_FAILURE() << "The pass waits for something.";
        return Shown.size() - before;
    }
};

TEST_F(EventPumpTest, SpreadsABurstOverFrames) {
    Tell(1, 2500);
    // The clock stands still here, so only the limit on the number of events can end the pass.
    EXPECT_EQ(Frame(), 1001u);
    OnShown = [&](int32_t) { Time += std::chrono::milliseconds(30); };
    // Each reaction takes 30 ms: three make 90, which is not yet enough, and the fourth makes 120.
    EXPECT_EQ(Frame(), 4u);                                                 // a tenth of a second is enough
    auto pause = Pump.Pause();
    EXPECT_EQ(Frame(), 0u);
    // Assigning an empty value gives up the pause. 1495 events are still queued, so the four below
    // are again due to time alone.
    pause = {};
    EXPECT_EQ(Frame(), 4u);
}

Routine Write(std::vector<int32_t>& shown, int32_t number, Yielded wait) {
    shown.push_back(number);
    co_yield std::move(wait);
    shown.push_back(number + 1);
}

TEST_F(EventPumpTest, TheNextEventWaitsForWhatAReactionLeaves) {
    Tell(1, 2);
    OnShown = [&](int32_t number) {
        if (number != 1) return;
        // Both routines are queued while event 1 is shown, but the second does not even begin
        // until the first has ended: 20 is missing at the first stop.
        Pump.RunAfter("patient", Write(Shown, 10, WaitSeconds(1)));
        Pump.RunAfter("quick", Write(Shown, 20, SoftYield()));
    };
    auto pass = Pump.Pass();
    ASSERT_TRUE(pass.Step());
    EXPECT_TRUE(std::holds_alternative<WaitSeconds>(pass.Take()));
    EXPECT_THAT(Shown, ElementsAre(1, 10));
    // The soft yield does not stop the pass while there is time left, so 20, 21 and event 2 follow
    // in the same step.
    EXPECT_FALSE(pass.Step());
    EXPECT_THAT(Shown, ElementsAre(1, 10, 11, 20, 21, 2));
}

TEST_F(EventPumpTest, KeepsOtherEventsWhileItWaitsForOne) {
    Tell(1, 1);
    OnShown = [&](int32_t number) { if (number == 1) Pump.RunAfter("start", Pump.WaitFor<Awaited>()); };
    auto pass = Pump.Pass();
    ASSERT_TRUE(pass.Step());
    // The numbers come from the queue's length before each push: 2, 3 and 4, with priorities 0, 5
    // and 5.
    for (int32_t priority : {0, 5, 5}) Rules.push_back(std::make_shared<Told>(int32_t(Rules.size()) + 2, priority));
    Rules.push_back(std::make_shared<Awaited>());
    OnShown = [&](int32_t number) { if (number == -1) Pump.SortPostponed(); };
    EXPECT_FALSE(pass.Step());
    // The three are put aside until the awaited one (-1) comes. Sorting then puts 3 and 4 before
    // 2, and equals keep their order.
    EXPECT_THAT(Shown, ElementsAre(1, -1, 3, 4, 2));
    EXPECT_THAT(Pump.Latest(), ElementsAre("Told", "Awaited", "Told", "Told", "Told"));
}

}
}
