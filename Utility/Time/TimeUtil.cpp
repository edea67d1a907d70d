#include "Utility/Time/TimeUtil.h"

#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Words.h"

#include <cmath>
#include <cstdio>
#include <ctime>
#include <stdexcept>

namespace {
// Rounds down, also below 0.
int64_t FloorDivide(int64_t number, int64_t by) {
    bool wasRoundedUp = number % by < 0;
    return wasRoundedUp ? number / by - 1 : number / by;
}

// Returns the offset of the device's time zone from UTC at this time, in seconds.
int64_t UtcOffsetAt(int64_t utcSeconds) {
    std::tm local{};
    localtime_r(&utcSeconds, &local);
    return local.tm_gmtoff;
}

// Writes at least two digits.
std::string TwoDigits(int64_t number) {
    char text[24];
    std::snprintf(text, sizeof text, number < 0 ? "-%02lld" : "%02lld", static_cast<long long>(std::abs(number)));
    return text;
}

std::string Text(std::string_view term, int64_t first) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(first)});
}
std::string Text(std::string_view term, int64_t first, int64_t second) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(first), std::to_string(second)});
}

int64_t RoundUpToSeconds(TimeSpan span) { return static_cast<int64_t>(std::ceil(static_cast<float>(span.TotalSeconds()))); }
}  // namespace

// ---- Timestamps

DateTime TimeUtil::UnixTimeStampToDateTime(int64_t timeStamp) {
    constexpr int64_t YearOne = -62'135'596'800'000, YearTenThousand = 253'402'300'800'000;
    if (timeStamp < YearOne || timeStamp >= YearTenThousand)
        throw std::out_of_range("a timestamp lies beyond the calendar");
    return DateTime::OfTicks(timeStamp * TimeSpan::TicksPerMillisecond);
}

DateTime TimeUtil::ConvertToLocal(int64_t utcTimestamp) {
    return UnixTimeStampToDateTime(utcTimestamp + UtcOffsetAt(FloorDivide(utcTimestamp, 1000)) * 1000);
}

// Converts a date to a timestamp. It is in the time zone of the device, unless its kind is Utc.
//
// When summer time begins or ends, an hour is skipped or occurs twice. Treats such a time as winter time. So if a country skips the hour
// from 0:00 to 1:00, midnight becomes 1:00, and not 23:00 of the day before: stored days are timestamps of midnight.
int64_t TimeUtil::ToUnixTimestamp(DateTime time) {
    int64_t timestampAsUtc = FloorDivide(time.Ticks(), TimeSpan::TicksPerMillisecond);
    if (time.GetKind() == DateTime::Kind::Utc)
        return timestampAsUtc;

    constexpr int64_t Day = 86400;
    int64_t seconds = FloorDivide(timestampAsUtc, 1000);
    int64_t offsetBefore = UtcOffsetAt(seconds - Day), offsetAfter = UtcOffsetAt(seconds + Day);
    // The two only differ if the clocks change within a day. Otherwise both are simply the offset at this time, also in summer.
    int64_t winterOffset = std::min(offsetBefore, offsetAfter), summerOffset = std::max(offsetBefore, offsetAfter);
    // Take the time as summer time and as winter time, and check whether this offset is really in force at that moment. In a skipped
    // hour, neither is, and in an hour that occurs twice, both are.
    bool existsInSummerTime = UtcOffsetAt(seconds - summerOffset) == summerOffset;
    bool existsInWinterTime = UtcOffsetAt(seconds - winterOffset) == winterOffset;
    bool isSummer = existsInSummerTime && !existsInWinterTime;
    return timestampAsUtc - (isSummer ? summerOffset : winterOffset) * 1000;
}

int64_t TimeUtil::UtcNow() { return DeviceClock::UtcNow(); }

// ---- Calendar

DateTime TimeUtil::GetDateZeroTime(DateTime date) { return {date.Year(), date.Month(), date.Day()}; }

bool TimeUtil::DatesAreInTheSameWeek(DateTime a, DateTime b) {
    return ForwardToDayOfWeek(a, DayOfWeek::Monday).Date() == ForwardToDayOfWeek(b, DayOfWeek::Monday).Date();
}

DateTime TimeUtil::ForwardToNextMonth(DateTime date) {
    auto next = date.AddMonths(1);
    return {next.Year(), next.Month(), 1};
}

DateTime TimeUtil::ChangeTime(DateTime date, int hours, int minutes, int seconds, int milliseconds) {
    return DateTime(date.Year(), date.Month(), date.Day(), hours, minutes, seconds, date.GetKind()) + TimeSpan::Milliseconds(milliseconds);
}

DateTime TimeUtil::ChangeKind(DateTime date, DateTime::Kind kind) {
    return DateTime::OfTicks(date.Ticks() - date.TimeOfDay().ticks % TimeSpan::TicksPerMillisecond, kind);
}

std::vector<DateTime> TimeUtil::GetDateTimeRange(int64_t timestampFrom, int64_t timestampTo) {
    std::vector<DateTime> days;
    auto last = UnixTimeStampToDateTime(timestampTo).Date();
    for (auto day = UnixTimeStampToDateTime(timestampFrom).Date(); day <= last; day = day.AddDays(1))
        days.push_back(day);
    return days;
}

// ---- Texts

TimeSpan TimeUtil::GetRemainingTime(int64_t timeStamp) { return UnixTimeStampToDateTime(timeStamp) - GameTime::UtcNow(); }

// Returns a text such as "2d 4h", or one without days if less than a day is left.
std::string TimeUtil::GetRemainingTimeFormattedString(TimeSpan span) {
    if (span.TotalDays() < 1)
        return GetRemainingTimeFormattedStringMaxHours(span);
    if (span.Hours() <= 0)
        return Text("Time/time_days_remaining", span.Days());
    return Text("Time/time_days_hours_remaining", span.Days(), span.Hours());
}

// Returns a text such as "50h 5m", "5m 20s" or "40s", without days.
std::string TimeUtil::GetRemainingTimeFormattedStringMaxHours(TimeSpan span) {
    if (span.TotalHours() >= 1) {
        auto hours = static_cast<int64_t>(span.TotalHours());
        if (span.Minutes() <= 0)
            return Text("Time/time_hours_remaining", hours);
        return Text("Time/time_hours_minutes_remaining", hours, span.Minutes());
    }
    if (span.TotalMinutes() >= 1)
        return Text("Time/time_minutes_seconds_remaining", span.Minutes(), span.Seconds());
    return Text("Time/time_seconds_remaining", RoundUpToSeconds(span));
}

std::string TimeUtil::GetTimeRemainingNumbersOnly(TimeSpan span) {
    auto hours = std::max<int64_t>(0, static_cast<int64_t>(span.TotalHours()));
    return Compose(TwoDigits(hours), ':', TwoDigits(span.Minutes()), ':', TwoDigits(span.Seconds()));
}

std::string TimeUtil::GetPassedTimeFormattedString(TimeSpan span) {
    if (span.TotalDays() < 1)
        return "Today";
    if (span.TotalDays() < 2)
        return "Yesterday";
    return Compose(static_cast<int64_t>(span.TotalDays()), " Days Ago");
}

std::string TimeUtil::GetPassedTimeForFeedFormatSeconds(int64_t seconds) {
    auto span = TimeSpan::FromSeconds(seconds);
    return Compose(TwoDigits(span.Minutes()), ':', TwoDigits(span.Seconds()));
}
