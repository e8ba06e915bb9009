/*
 * Keeps the game's time and does its calendar work. EpochClock turns device time into game time,
 * and the timers read it through IClock. Dates of the configuration are read by DateReader into
 * milliseconds, from which weeks, months, game days and event spans are computed with whole UTC
 * days. Game-day functions shift into game time, find the boundary there and shift back. The
 * timers keep the moment they last started or fired, and their Evaluate methods may change it.
 */
#include "engine/foundation/clock.h"

#include "core/log.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <limits>

namespace Qor::Engine {

using namespace std::chrono;

// Rounding down, not towards zero, puts moments before 1970 in the right day: -1 ms lies in day
// -1.
static sys_days DayOf(int64_t time) { return sys_days(days(FloorDivide(time, DayMs))); }
static int64_t StartOf(sys_days day) { return day.time_since_epoch().count() * DayMs; }

int64_t DeviceTime() { return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count(); }

int64_t IClock::SecondsSinceEpoch() const { return FloorDivide(MillisecondsSinceEpoch(), SecondMs); }

// The first Tick gives the clock a time at once, so it can be read before the first frame.
EpochClock::EpochClock(std::function<int64_t()> deviceTime) : deviceTime(std::move(deviceTime)) { Tick(); }

// Taking the larger value makes the clock wait while the device's time lies behind it.
void EpochClock::Tick() { currentTimeMs = std::max(currentTimeMs, deviceTime() - referenceTimeOffset); }

void EpochClock::SetReferenceOffset(int64_t serverTimestamp) {
    // Set directly, past the maximum in Tick, so the server can also move time back. With the
    // device at 10000 and the server at 9400 the offset is 600, and a Tick at device time 10500
    // gives 9900.
    currentTimeMs = serverTimestamp;
    referenceTimeOffset = deviceTime() - serverTimestamp;
}

// --- dates ---

int32_t ToZeroIndex(DayOfWeek day) { return day == DayOfWeek::Sunday ? 6 : int32_t(day) - 1; }

// The shift by one turns a week from Monday into the enum's week from Sunday: 6 becomes 7 % 7 = 0,
// Sunday.
DayOfWeek DayIndexToDayOfWeek(int32_t index) { return DayOfWeek((std::clamp(index, 0, 6) + 1) % 7); }

std::string Date::ToString() const {
    return Format("{0}-{1}{2}-{3}{4}", Year, Month < 10 ? "0" : "", Month, Day < 10 ? "0" : "", Day);
}

Date DateOf(int64_t time) {
    year_month_day date = DayOf(time);
    auto last = (date.year() / date.month() / std::chrono::last).day();
    return {int32_t(date.year()), int32_t(unsigned(date.month())), int32_t(unsigned(date.day())),
            Engine::DayOfWeek(weekday(DayOf(time)).c_encoding()), int32_t(unsigned(last))};
}

namespace {

// Takes a date's text apart from the front.
class DateReader {
public:
    // The whole text is kept for the error message, while rest shrinks as it is read.
    explicit DateReader(std::string_view text) : text(text), rest(TrimBlanks(text)) {}

    int64_t Read() {
        auto date = ReadDate();
        if (rest.empty()) return StartOf(date);
        if (!Take('T')) Expect(' ');
        SkipBlanks();
        auto time = ReadTime();
        SkipBlanks();
        auto offset = ReadOffset();
        if (!rest.empty()) Fail();
        // An offset says how far local time is ahead of UTC, so it is taken off: 12:00+02:00 is
        // 10:00 UTC.
        return StartOf(date) + time - offset;
    }
private:
    sys_days ReadDate() {
        // Up to four digits are read before the order is known; the separator then decides. In
        // 3/5/2017 the slash makes 3 the month, 5 the day and 2017 the year.
        int32_t first = Number(4);
        bool yearFirst = Take('-');
        if (!yearFirst) Expect('/');
        int32_t second = Number(2);
        Expect(yearFirst ? '-' : '/');
        int32_t third = Number(4);
        auto date = yearFirst ? year(first) / second / third : year(third) / first / second;
        // Rejects days that do not exist, such as 2017-02-30, and short years such as 3/5/17.
        if (!date.ok() || date.year() < year(1000)) Fail();
        return date;
    }
    int64_t ReadTime() {
        int64_t time = Number(2, 23) * HourMs;
        Expect(':');
        time += Number(2, 59) * MinuteMs;
        if (!Take(':')) return time;
        time += Number(2, 59) * SecondMs;
        if (!Take('.')) return time;
        // The weights run 100, 10, 1 and then 0, so .5 is 500 ms, and digits after the third are
        // read but add nothing.
        for (int64_t weight = 100; !rest.empty() && IsDigit(rest[0]); weight /= 10) time += Digit() * weight;
        return time;
    }
    int64_t ReadOffset() {
        if (rest.empty() || Take('Z')) return 0;
        bool behind = Take('-');
        if (!behind) Expect('+');
        int64_t offset = Number(2, 14) * HourMs;
        // The colon may be missing: Number stops after two digits, so +0200 reads like +02:00, and
        // +02 has no minutes.
        Take(':');
        if (!rest.empty()) offset += Number(2, 59) * MinuteMs;
        return behind ? -offset : offset;
    }

    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    int32_t Digit() {
        // The caller must have checked that rest starts with a digit.
        int32_t digit = rest[0] - '0';
        rest.remove_prefix(1);
        return digit;
    }
    // Needs at least one digit and takes no more than asked for; what follows is left to the next
    // step.
    int32_t Number(int32_t digits, int32_t most = 9999) {
        if (rest.empty() || !IsDigit(rest[0])) Fail();
        int32_t number = 0;
        for (; digits > 0 && !rest.empty() && IsDigit(rest[0]); digits--) number = number * 10 + Digit();
        if (number > most) Fail();
        return number;
    }
    bool Take(char c) {
        if (!rest.starts_with(c)) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Expect(char c) { if (!Take(c)) Fail(); }
    void SkipBlanks() { while (Take(' ')) {} }
    [[noreturn]] void Fail() const { throw FormatError(Format("'{0}' is not a date.", text)); }

    std::string_view text, rest;
};

}

int64_t ParseDate(std::string_view text) { return DateReader(text).Read(); }

int64_t StartOfWeek(int64_t time, DayOfWeek firstDay) {
    auto day = DayOf(time);
    // The difference of two weekdays is 0 to 6 days, so this goes back or stays: from a Wednesday
    // with Monday first it is 2 days.
    return StartOf(day - (weekday(day) - weekday(unsigned(firstDay))));
}

int64_t StartOfMonth(int64_t time) {
    year_month_day date = DayOf(time);
    return StartOf(date.year() / date.month() / 1);
}

// --- game days ---

static int64_t BackToUtc(int64_t gameTime, int32_t utcOffset) { return GameTime(gameTime, -utcOffset); }

int64_t NextGameDay(int64_t time, int32_t utcOffset) {
    // With an offset of 5, Tuesday 04:00 UTC is still Monday 23:00 in game time, so the next game
    // day begins on Tuesday at 05:00 UTC.
    return BackToUtc(StartOf(DayOf(GameTime(time, utcOffset)) + days(1)), utcOffset);
}

int64_t NextGameMonday(int64_t time, int32_t utcOffset) {
    // Going a week ahead first means that a moment exactly at the start of a Monday gives the
    // following Monday.
    return BackToUtc(StartOfWeek(GameTime(time, utcOffset) + 7 * DayMs, DayOfWeek::Monday), utcOffset);
}

int64_t NextGameMonth(int64_t time, int32_t utcOffset) {
    year_month_day date = DayOf(GameTime(time, utcOffset));
    // The month is added to year and month together, so December leads to January of the next
    // year.
    return BackToUtc(StartOf((date.year() / date.month() + months(1)) / 1), utcOffset);
}

int64_t SecondsUntilRefresh(int64_t refresh, int64_t now) {
    // Whole seconds are rounded down, but 400 ms still count as 1.
    return now > refresh ? 0 : std::max<int64_t>(1, (refresh - now) / SecondMs);
}

int32_t SecondsBetween(int64_t from, int64_t to) {
    using Limits = std::numeric_limits<int32_t>;
    // Clamped before narrowing, so a far end date gives the largest number instead of wrapping
    // round.
    return int32_t(std::clamp<int64_t>(CeilDivide(to - from, SecondMs), Limits::min(), Limits::max()));
}

// --- spans ---

// The next moment that a weekly text such as Sat-18:30:00 names, counted from the start of now's day.
static int64_t ParseWeekDate(std::string_view text, int64_t now) {
    constexpr std::array<std::string_view, 7> weekDays = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"};
    auto dash = text.find('-');
    if (dash == text.npos) throw FormatError(Format("'{0}' is not a day of the week and a time.", text));
    auto day = std::find(weekDays.begin(), weekDays.end(), text.substr(0, dash));
    int32_t index = day == weekDays.end() ? 6 : int32_t(day - weekDays.begin());        // an unknown day counts as Sunday
    // Adding 7 keeps the remainder from going negative: from Wednesday (2) to Monday (0) is (0 + 7
    // - 2) % 7 = 5 days.
    auto daysAhead = (index + 7 - ToZeroIndex(DateOf(now).DayOfWeek)) % 7;
    return ParseDate(DateOf(now + daysAhead * DayMs).ToString() + "T" + std::string(text.substr(dash + 1)));
}

DateRange::DateRange(std::string_view weekStart, std::string_view weekEnd, int64_t now)
    : Start(ParseWeekDate(weekStart, now)), End(ParseWeekDate(weekEnd, now)) {
    // On a Sunday at 10:00, Sat-18:30:00 names next Saturday but Sun-20:00:00 names today. Moving
    // the start back a week gives the span that is running now.
    if (Start > End) Start -= 7 * DayMs;
    // Once this week's end is over, both ends move on together, which keeps the length. This must
    // follow the step above, which settles the start.
    if (End < now) Start += 7 * DayMs, End += 7 * DayMs;
}

int32_t DateRange::Days() const { return int32_t((End - Start) / DayMs); }

DateRange GetEventRange(std::string_view start, std::string_view end, bool weekly, int64_t now) {
    return weekly ? DateRange(start, end, now) : DateRange(start, end);
}

std::optional<DateRange> TryGetRange(std::string_view start, std::string_view end) {
    if (start.empty() || end.empty()) return std::nullopt;
    return DateRange(start, end);
}

// --- timers ---

SecondsTimer::SecondsTimer(const IClock& clock, int64_t startSeconds, int64_t waitSeconds)
    : clock(&clock), startSeconds(startSeconds), waitSeconds(waitSeconds), targetSeconds(startSeconds + waitSeconds) {}

bool SecondsTimer::Evaluate(int64_t seconds) {
    // While paused the argument is ignored, so time that passes does not bring the target nearer.
    if (paused) seconds = secondsWhenPaused;
    if (seconds < startSeconds) {                                           // the clock was set back; the target stays
        startSeconds = seconds;
        return false;
    }
    return seconds >= targetSeconds;
}

int64_t SecondsTimer::TimeUntilTarget() const { return targetSeconds - (paused ? secondsWhenPaused : clock->SecondsSinceEpoch()); }

void SecondsTimer::SkipTime(int64_t seconds) {
    // A start at 100 with a wait of 60 has its target at 160; skipping 20 makes them 80 and 140.
    startSeconds -= seconds;
    targetSeconds = startSeconds + waitSeconds;
}

void SecondsTimer::Reset(bool unpause) {
    startSeconds = clock->SecondsSinceEpoch();
    targetSeconds = startSeconds + waitSeconds;
    if (unpause) paused = false;
}

// Only Reset with unpause set ends the pause, and it starts the wait afresh.
void SecondsTimer::Pause() {
    paused = true;
    secondsWhenPaused = clock->SecondsSinceEpoch();
}

Ticker::Ticker(const IClock& clock, int64_t startSeconds, int64_t secondsPerTick)
    : clock(&clock), secondsAtLastTick(startSeconds), secondsPerTick(secondsPerTick) {}

int64_t Ticker::MapSecondsToTicks(int64_t seconds) const {
    // Needs a period other than zero; a moment before the last tick gives 0.
    return std::max<int64_t>((seconds - secondsAtLastTick) / secondsPerTick, 0);
}

int32_t Ticker::Evaluate(int64_t seconds) {
    if (seconds < secondsAtLastTick) {
        EngineLog.Error("Current time smaller than secondsAtLastTick, WTF?! {0} < {1}", seconds, secondsAtLastTick);
        secondsAtLastTick = seconds;
        return 0;
    }
    auto ticks = int32_t(MapSecondsToTicks(seconds));
    // Moves on by whole periods and not to the present, so the remainder is kept: from 100 with a
    // period of 30, second 175 gives 2 ticks and a last tick at 160.
    secondsAtLastTick += ticks * secondsPerTick;
    return ticks;
}

DateTimeTimer::DateTimeTimer(const IClock& clock, int64_t lastOpened, TimerType type, int32_t hour, int32_t minute, int32_t second)
    : clock(&clock), lastOpened(lastOpened), type(type), hour(hour), minute(minute), second(second) {}

DateTimeTimer::DateTimeTimer(const IClock& clock, int64_t lastOpened, DayOfWeek day, int32_t hour, int32_t minute, int32_t second)
    : DateTimeTimer(clock, lastOpened, TimerType::WeekDay, hour, minute, second) {
    // The member starts as Sunday, so only Monday needs setting; other days leave a warning and
    // stay Sunday.
    if (day == DayOfWeek::Monday) this->day = day;
    else if (day != DayOfWeek::Sunday) EngineLog.Warning("DayOfWeek {0} not supported, defaulting to Sunday!", day);
}

int64_t DateTimeTimer::GetNextTargetDateTime() const {
    // Finds the start of the period that lastOpened lies in and adds the target, one period later
    // if it has passed. A daily timer for 05:30 last opened at 03:00 is due the same day, and one
    // opened at 06:00 the next day.
    auto next = [&](int64_t period, int64_t unit, int32_t target, int64_t rest) {
        int64_t start = FloorDivide(lastOpened, period) * period;
        bool passed = (lastOpened - start) / unit >= target;
        return start + target * unit + rest + (passed ? period : 0);
    };
    switch (type) {
    case TimerType::Second: return next(MinuteMs, SecondMs, second, 0);
    case TimerType::Minute: return next(HourMs, MinuteMs, minute, second * SecondMs);
    case TimerType::WeekDay: return StartOfWeek(lastOpened, day) + 7 * DayMs + hour * HourMs + minute * MinuteMs + second * SecondMs;
    default: return next(DayMs, HourMs, hour, minute * MinuteMs + second * SecondMs);
    }
}

bool DateTimeTimer::Evaluate() {
    auto now = clock->Time();
    auto longest = type == TimerType::Second ? HourMs : type == TimerType::WeekDay ? 7 * DayMs : DayMs;     // also after a clock set back
    // Fires at the target, or when lastOpened is too far from now in either direction.
    if (std::abs(now - lastOpened) < longest && now < GetNextTargetDateTime()) return false;
    // The next target counts from this moment, so several missed periods fire once, not once each.
    lastOpened = now;
    return true;
}

}
