#pragma once

#include "core/enumeration.h"
#include "engine/foundation/services.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// A moment is a number of milliseconds since 1970-01-01 UTC, everywhere in the rules.
namespace Qor::Engine {

inline constexpr int64_t SecondMs = 1000, MinuteMs = 60 * SecondMs, HourMs = 60 * MinuteMs, DayMs = 24 * HourMs;

int64_t DeviceTime();

// The game clock. It follows the device's time, corrected by the server's, and stands still where the device's runs backwards:
// only the server moves it back. Everybody who reads it within one frame sees the same time.
class EpochClock : public IClock {
public:
    explicit EpochClock(std::function<int64_t()> deviceTime = DeviceTime);
    void Tick();                                                            // once a frame
    int64_t MillisecondsSinceEpoch() const override { return currentTimeMs; }
    void SetReferenceOffset(int64_t serverTimestamp) override;
    int64_t ReferenceTimeOffset() const { return referenceTimeOffset; }     // device time minus server time
private:
    std::function<int64_t()> deviceTime;
    int64_t currentTimeMs = 0, referenceTimeOffset = 0;
};

// --- dates ---

ENUM(DayOfWeek, int32_t, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)
int32_t ToZeroIndex(DayOfWeek day);                                         // Monday is 0, Sunday 6
DayOfWeek DayIndexToDayOfWeek(int32_t index);                               // and back; what lies outside counts as the nearest day

struct Date {
    int32_t Year, Month, Day;
    Engine::DayOfWeek DayOfWeek;
    int32_t DaysInMonth;
    std::string ToString() const;                                           // 2017-03-05
};
Date DateOf(int64_t time);

// Reads the dates of the configuration, the same on every device: 2017-03-05 or 3/5/2017, then perhaps a time after a blank or a
// T, with minutes, seconds and fractions, then perhaps Z or an offset such as +02:00. Without one it is UTC. FormatError.
int64_t ParseDate(std::string_view text);

int64_t StartOfWeek(int64_t time, DayOfWeek firstDay);
int64_t StartOfMonth(int64_t time);

// --- game days: they begin utcOffset hours after midnight UTC, and game time runs as many hours behind ---

inline int64_t GameTime(int64_t time, int32_t utcOffset) { return time - utcOffset * HourMs; }
int64_t NextGameDay(int64_t time, int32_t utcOffset);                       // the first one to begin after the time
int64_t NextGameMonday(int64_t time, int32_t utcOffset);
int64_t NextGameMonth(int64_t time, int32_t utcOffset);
int64_t SecondsUntilRefresh(int64_t refresh, int64_t now);                  // 0 only when the moment itself is over
int32_t SecondsBetween(int64_t from, int64_t to);                           // rounded up, negative when to comes first; the end of time is far

// --- spans ---

// From its start up to, not including, its end.
struct DateRange {
    DateRange(int64_t start, int64_t end) : Start(start), End(end) {}
    DateRange(std::string_view start, std::string_view end) : Start(ParseDate(start)), End(ParseDate(end)) {}
    // A span of every week, such as Sat-18:30:00 to Sun-20:00:00: the one that now lies in, else the next one.
    DateRange(std::string_view weekStart, std::string_view weekEnd, int64_t now);

    int64_t Start, End;
    bool IsWithinRange(int64_t time) const { return Start <= time && time < End; }
    int32_t Days() const;                                                   // whole ones
};
// Dates or, for a weekly event, days of the week. Asked anew each time, so that a weekly event comes back every week.
DateRange GetEventRange(std::string_view start, std::string_view end, bool weekly, int64_t now);
std::optional<DateRange> TryGetRange(std::string_view start, std::string_view end);        // none unless both are given

// Counts whole seconds of a clock down to a target.
class SecondsTimer {
public:
    SecondsTimer(const IClock& clock, int64_t startSeconds, int64_t waitSeconds);

    int64_t GetStartSeconds() const { return startSeconds; }
    int64_t GetTargetSeconds() const { return targetSeconds; }
    int64_t GetWaitSeconds() const { return waitSeconds; }
    bool Paused() const { return paused; }
    bool PassedTarget(int64_t seconds) const { return seconds >= targetSeconds; }      // also while paused
    bool Evaluate(int64_t seconds);                                         // has it run out by then?
    int64_t TimeUntilTarget() const;                                        // negative after it
    void SkipTime(int64_t seconds);                                         // as if it had started earlier
    void Reset(bool unpause);
    void Pause();
private:
    const IClock* clock;
    int64_t startSeconds, waitSeconds, targetSeconds;
    int64_t secondsWhenPaused = 0;
    bool paused = false;
};

// Counts the whole periods that have passed; what is left of one counts for the next.
class Ticker {
public:
    Ticker(const IClock& clock, int64_t startSeconds, int64_t secondsPerTick);

    int64_t SecondsAtLastTick() const { return secondsAtLastTick; }
    int64_t NextTickTime() const { return secondsAtLastTick + secondsPerTick; }
    int64_t MapSecondsToTicks(int64_t seconds) const;
    int32_t Evaluate(int64_t seconds);
    void SkipTime(int64_t seconds) { secondsAtLastTick -= seconds; }
    void Reset() { secondsAtLastTick = clock->SecondsSinceEpoch(); }
private:
    const IClock* clock;
    int64_t secondsAtLastTick, secondsPerTick;
};

// Fires once a minute, hour, day or week; the type is the coarsest unit that its moment pins down.
ENUM(TimerType, int32_t, Second, Minute, Hour, WeekDay)
class DateTimeTimer {
public:
    DateTimeTimer(const IClock& clock, int64_t lastOpened, TimerType type, int32_t hour, int32_t minute, int32_t second);
    // Weekly, on a Monday or a Sunday.
    DateTimeTimer(const IClock& clock, int64_t lastOpened, DayOfWeek day, int32_t hour, int32_t minute, int32_t second);

    int64_t GetLastTime() const { return lastOpened; }
    int64_t GetNextTargetDateTime() const;
    int64_t GetTimeUntilTarget() const { return GetNextTargetDateTime() - clock->Time(); }
    bool Evaluate();
    void SkipTime(int64_t milliseconds) { lastOpened -= milliseconds; }
private:
    const IClock* clock;
    int64_t lastOpened;
    TimerType type;
    DayOfWeek day = DayOfWeek::Sunday;
    int32_t hour, minute, second;
};

}
