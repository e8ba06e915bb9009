/*
 * Checks when battle events begin, given that some must wait for others. Post gives an event an
 * id, which is also its length in seconds, and the types it waits for. Frame first moves the
 * world, so that running shows can end, then steps the schedule and returns the ids that began. An
 * event that has ended frees those behind it one step later, which the counted frames rely on.
 */
#include "client/battle/event_schedule.h"
#include "engine/messages/battle_events.h"
#include "platform/scene/world.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

// Every event is shown for as many seconds as its id says.
struct EventScheduleTest : testing::Test {
    LogLines Log;
    Platform::World World;
    std::vector<std::string> Begun;
    EventSchedule Events{[this](BattleEventPtr event) {
        Begun.push_back(event->EventId);
        return World.Coroutines.Start("Show", Show(ParseNumber<float>(event->EventId)));
    }};
    static Routine Show(float seconds) {
        // A length of 0 ends at once, without waiting for a frame.
        if (seconds > 0) co_yield WaitSeconds(seconds);
    }
    template<class Event>
    std::shared_ptr<Event> Post(std::string seconds, std::vector<std::type_index> after = {}) {
        auto event = std::make_shared<Event>();
        event->EventId = std::move(seconds);
        event->PrerequisiteEvents = std::move(after);
        Events.Post(event);
        return event;
    }
    std::vector<std::string> Frame(double seconds = 0.1) {                  // what begins in it
        World.Frame(seconds);
        Events.Step();
        // Leaves Begun empty, so each call reports its own frame alone.
        return std::exchange(Begun, {});
    }
};

TEST_F(EventScheduleTest, AnEventWaitsOnlyForThoseThatItNames) {
    Post<StandEvent>("0.25");
    Post<OpponentTurnEvent>("1", {typeid(StandEvent)});
    Post<CardsDealtEvent>("0.5");
    EXPECT_THAT(Frame(), ElementsAre("0.25", "0.5"));
    EXPECT_THAT(Events.ToString(), HasSubstr("OpponentTurnEvent for StandEvent;"));
    // The stand began in the first frame; these two bring it to 0.2 of its 0.25 seconds, and the
    // next one ends it.
    Frame(), Frame();
    EXPECT_THAT(Frame(), IsEmpty()) << "the stand has ended in this frame";
    EXPECT_THAT(Frame(), ElementsAre("1"));

    auto named = Post<HitCardEvent>("0", {typeid(RoomFinishedEvent)});      // also for one that is posted later
    // Added after posting, which works because the schedule shares the event and has not stepped
    // since. Both the type and the id must now have ended.
    named->PrerequisiteEventIds.push_back("1");
    Post<RoomFinishedEvent>("0.05");
    EXPECT_THAT(Frame(), ElementsAre("0.05"));
    EXPECT_THAT(Frame(5), IsEmpty());
    EXPECT_THAT(Frame(), ElementsAre("0"));
    Frame();
    EXPECT_TRUE(Events.Empty());
}

TEST_F(EventScheduleTest, NothingNewBeginsWhileItIsHeld) {
    // Two holds at once: giving up one is not enough, the schedule goes on after the last.
    auto hold = Events.Pause(), second = Events.Pause();
    Post<StandEvent>("1");
    EXPECT_THAT(Frame(), IsEmpty());
    hold = {};
    EXPECT_THAT(Frame(), IsEmpty());
    second = {};
    EXPECT_THAT(Frame(), ElementsAre("1"));
}

TEST_F(EventScheduleTest, EventsThatWaitForEachOtherAreReportedAndShown) {
    Post<StandEvent>("0", {typeid(HitCardEvent)});
    Post<HitCardEvent>("1", {typeid(StandEvent)});
    // Neither could ever begin, so the one posted first is let through. The other then waits for
    // it as usual, and the circle is logged just once.
    EXPECT_THAT(Frame(), ElementsAre("0"));
    EXPECT_THAT(Frame(), ElementsAre("1"));
    EXPECT_THAT(Log.Take(), ElementsAre(HasSubstr("StandEvent for HitCardEvent")));
}

}
}
