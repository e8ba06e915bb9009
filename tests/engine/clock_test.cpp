/*
 * Pins down the engine's time code: a clock fed by a device time, date parsing, refresh moments,
 * weekly ranges and timers. Clock and date values are milliseconds since the epoch, while
 * SecondsTimer and Ticker count seconds. Tests change the captured device variable and then call
 * Tick, since the clock holds its value until then.
 */
#include "core/log.h"
#include "engine/foundation/clock.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;

TEST(Clock, FollowsTheServerAndNeverRunsBack) {
    int64_t device = 1'000'000;
    EpochClock clock([&] { return device; });
    EXPECT_EQ(clock.Time(), 1'000'000);
    clock.SetReferenceOffset(400'999);                                      // the only way back
    EXPECT_EQ(clock.Time(), 400'999);
    EXPECT_EQ(clock.SecondsSinceEpoch(), 400);
    struct Step { int64_t Device, Time; };
    // The offset stays at 400'999 - 1'000'000 = -599'001. A device that falls back to 900'000
    // leaves the time at 401'009, and 1'000'011 then gives 401'010, so the jump does not change
    // the offset.
    for (auto [next, time] : {Step{1'000'010, 401'009}, Step{900'000, 401'009}, Step{1'000'011, 401'010}, Step{2'000'000, 1'400'999}}) {
        auto before = clock.Time();
        device = next;
        EXPECT_EQ(clock.Time(), before);                                    // the same for everybody until the next frame
        clock.Tick();
        EXPECT_EQ(clock.Time(), time) << next;
    }
}

TEST(Dates, AreReadTheSameEverywhere) {
    const int64_t day = 1'488'672'000'000;                                  // 2017-03-05
    struct Case { const char* Text; int64_t Time; };
    // Slashes mean month first, and a time without a zone is UTC. A zone is subtracted: 10:00 at
    // +02:00 is 8 hours into the day. Digits beyond milliseconds are dropped, so .1239 gives 123.
    const Case cases[] = {
        {"2017-03-05", day}, {"3/5/2017", day}, {" 03/05/2017 1:02:03 ", day + 3'723'000}, {"2017-3-5 10:30", day + 21 * Hour / 2},
        {"2017-03-05T10:00:00Z", day + 10 * Hour}, {"2017-03-05T10:00:00.1239+02:00", day + 8 * Hour + 123},
        {"2017-03-05 23:00:00 -0130", day + 49 * Hour / 2}, {"2016-02-29", day - 370 * Day}, {"1969-12-31 23:59:59", -1000},
    };
    for (auto& [text, time] : cases) EXPECT_EQ(ParseDate(text), time) << text;
    for (auto wrong : {"", "soon", "2017", "2017-02-29", "13/5/2017", "3/5/17", "2017-03/05", "2017-03-05x", "2017-03-05T",
                       "2017-03-05 24:00", "2017-03-05 10:61", "2017-03-05 10:00 +", "2017-03-05 10:00Zz"})
        EXPECT_THROW(ParseDate(wrong), FormatError) << wrong;
    auto date = DateOf(ParseDate("2016-02-07 23:59"));
    EXPECT_EQ(date.ToString(), "2016-02-07");
    EXPECT_EQ(date.DayOfWeek, DayOfWeek::Sunday);
    EXPECT_EQ(date.DaysInMonth, 29);
}

TEST(Dates, WeeksAndMonths) {
    // 10 March 2024 was a Sunday, the last day of a week that starts on Monday, so it goes back
    // six days.
    EXPECT_EQ(StartOfWeek(ParseDate("2024-03-10 15:00"), DayOfWeek::Monday), ParseDate("2024-03-04"));
    EXPECT_EQ(StartOfWeek(ParseDate("2024-03-04 15:00"), DayOfWeek::Monday), ParseDate("2024-03-04"));
    EXPECT_EQ(StartOfMonth(ParseDate("2024-03-10 15:00")), ParseDate("2024-03-01"));
    for (int32_t index = 0; index < 7; index++) EXPECT_EQ(ToZeroIndex(DayIndexToDayOfWeek(index)), index);
    EXPECT_EQ(DayIndexToDayOfWeek(-4), DayOfWeek::Monday);
    EXPECT_EQ(DayIndexToDayOfWeek(9), DayOfWeek::Sunday);
}

// The game's day begins eight hours after midnight UTC.
TEST(GameDays, NextRefresh) {
    struct Case { int64_t (*Next)(int64_t, int32_t); const char *Last, *Refresh; };
    // The refresh is strictly later than the last time: 06:00 leads to 08:00 the same day, but
    // 08:00 itself leads to the next day.
    const Case cases[] = {
        {NextGameDay, "2024-03-05 06:00", "2024-03-05 08:00"},    {NextGameDay, "2024-03-05 08:00", "2024-03-06 08:00"},
        {NextGameDay, "1970-01-01", "1970-01-01 08:00"},          {NextGameMonday, "2024-03-04 07:00", "2024-03-04 08:00"},
        {NextGameMonday, "2024-03-04 12:00", "2024-03-11 08:00"}, {NextGameMonth, "2024-01-31 12:00", "2024-02-01 08:00"},
        {NextGameMonth, "2024-12-31 07:00", "2025-01-01 08:00"},
    };
    for (auto& [next, last, refresh] : cases) EXPECT_EQ(next(ParseDate(last), 8), ParseDate(refresh)) << last;
    EXPECT_EQ(SecondsUntilRefresh(5000, 0), 5);
    // At the exact moment of the refresh one second is still left; zero comes a millisecond later.
    EXPECT_EQ(SecondsUntilRefresh(5000, 5000), 1);
    EXPECT_EQ(SecondsUntilRefresh(5000, 5001), 0);
}

TEST(DateRanges, ComeBackEveryWeek) {
    struct Case { const char *Start, *End, *Now, *From, *To; };
    // A range already over moves to next week, as 10:00 to 11:00 does at 12:00. One that crosses
    // the week's end is found while it runs: on Monday the 11th it began on Saturday the 9th. The
    // unknown day Xyz is taken as Sunday.
    const Case cases[] = {                                                  // 2024-03-06 was a Wednesday
        {"Mon-00:00:00", "Sun-23:59:59", "2024-03-06 12:00", "2024-03-04", "2024-03-10 23:59:59"},
        {"Wed-10:00:00", "Wed-11:00:00", "2024-03-06 12:00", "2024-03-13 10:00", "2024-03-13 11:00"},
        {"Sat-18:30:00", "Tue-09:00:00", "2024-03-11 12:00", "2024-03-09 18:30", "2024-03-12 09:00"},
        {"Xyz-10:00:00", "Sun-11:00:00", "2024-03-06 12:00", "2024-03-10 10:00", "2024-03-10 11:00"},
    };
    for (auto& [start, end, now, from, to] : cases) {
        auto range = GetEventRange(start, end, true, ParseDate(now));
        EXPECT_EQ(range.Start, ParseDate(from)) << start;
        EXPECT_EQ(range.End, ParseDate(to)) << end;
    }
    for (auto wrong : {"Sat", "Sat-", "Sat-x:00:00"}) EXPECT_THROW(DateRange(wrong, "Sun-00:00:00", 0), FormatError) << wrong;

    auto range = GetEventRange("2024-03-06", "3/7/2024 23:00", false, 0);
    EXPECT_TRUE(range.IsWithinRange(range.Start));
    EXPECT_FALSE(range.IsWithinRange(range.End));
    // The 47 hours make one whole day; reversed they give -1, as the fraction is cut towards zero.
    EXPECT_EQ(range.Days(), 1);
    EXPECT_EQ(DateRange(range.End, range.Start).Days(), -1);
}

TEST(Timers, CountSeconds) {
    int64_t device = 170'000;
    EpochClock clock([&] { return device; });
    SecondsTimer timer(clock, 100, 60);
    EXPECT_FALSE(timer.Evaluate(159));
    EXPECT_TRUE(timer.Evaluate(160));
    EXPECT_EQ(timer.TimeUntilTarget(), -10);
    // A time before the start moves the start back to 90 but leaves the target at 160.
    EXPECT_FALSE(timer.Evaluate(90));
    EXPECT_EQ(timer.GetStartSeconds(), 90);
    EXPECT_EQ(timer.GetTargetSeconds(), 160);

    // Reset starts again at the clock's 170, which makes the target 230; skipping 30 brings it to
    // 200.
    timer.Reset(false);
    timer.SkipTime(30);
    EXPECT_EQ(timer.GetTargetSeconds(), 200);
    timer.Pause();
    device = 1'000'000;
    clock.Tick();
    // The pause froze the timer at 170, so 1000 does not fire it and 200 - 170 = 30 seconds
    // remain.
    EXPECT_FALSE(timer.Evaluate(1000));
    EXPECT_EQ(timer.TimeUntilTarget(), 30);
    timer.Reset(false);
    EXPECT_EQ(timer.TimeUntilTarget(), 1060 - 170);                         // still paused
    // Passing true also ends the pause, so the target 1060 is measured from 1000 again.
    timer.Reset(true);
    EXPECT_EQ(timer.TimeUntilTarget(), 60);

    std::string logged;
    LogSink = [&](LogLevel, std::string_view, std::string_view text) { logged = text; };
    Ticker ticker(clock, 1000, 60);
    // 179 seconds hold two whole intervals of 60. The last tick becomes 1120, not 1179, so the
    // remaining 59 seconds count towards 1180.
    EXPECT_EQ(ticker.Evaluate(1179), 2);
    EXPECT_EQ(ticker.NextTickTime(), 1180);
    EXPECT_EQ(ticker.Evaluate(1100), 0);
    EXPECT_EQ(logged, "Current time smaller than secondsAtLastTick, WTF?! 1100 < 1120");
    // The sink outlives the test and its lambda refers to a local string, so it must be cleared
    // here.
    LogSink = nullptr;
}

TEST(Timers, FireAtATimeOfDay) {
    int64_t device = 0;
    EpochClock clock([&] { return device; });
    struct Case { const char* Last; TimerType Type; int32_t Hour, Minute, Second; const char* Next; };
    // The type sets the largest unit compared: Second matches once a minute, Minute once an hour.
    // A last time that matches is not used again, so 10:00:05 leads to 10:01:05.
    const Case cases[] = {
        {"2024-03-04 10:00:05", TimerType::Second, 0, 0, 5, "2024-03-04 10:01:05"},
        {"2024-03-04 10:00:05", TimerType::Second, 0, 0, 30, "2024-03-04 10:00:30"},
        {"2024-03-04 10:20:00", TimerType::Minute, 0, 20, 0, "2024-03-04 11:20:00"},
        {"2024-03-04 10:20:00", TimerType::Hour, 11, 5, 6, "2024-03-04 11:05:06"},
        {"2024-03-04 10:20:00", TimerType::WeekDay, 9, 0, 0, "2024-03-10 09:00:00"},
    };
    for (auto& [last, type, hour, minute, second, next] : cases)
        EXPECT_EQ(DateTimeTimer(clock, ParseDate(last), type, hour, minute, second).GetNextTargetDateTime(), ParseDate(next)) << next;

    DateTimeTimer weekly(clock, ParseDate("2024-03-04 08:00"), DayOfWeek::Monday, 9, 0, 0);
    device = ParseDate("2024-03-11 08:59:59");
    clock.Tick();
    EXPECT_EQ(weekly.GetTimeUntilTarget(), 1000);
    device += 1000;
    clock.Tick();
    EXPECT_TRUE(weekly.Evaluate());
    // Firing uses up the target, so the same moment does not fire twice.
    EXPECT_FALSE(weekly.Evaluate());
}

}
