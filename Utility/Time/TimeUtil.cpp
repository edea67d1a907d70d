#include "Utility/Time/TimeUtil.h"

#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Words.h"

#include <cmath>
#include <cstdio>
#include <ctime>

namespace {
DateTime FromCalendar(const std::tm& time, int64_t milliseconds) {
    DateTime date(time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, std::min(time.tm_sec, 59));
    return date + TimeSpan::Milliseconds(milliseconds);
}

// Numbers below ten get a zero in front.
std::string TwoDigits(int64_t number) {
    char text[24];
    std::snprintf(text, sizeof text, number < 0 ? "-%02lld" : "%02lld", static_cast<long long>(std::abs(number)));
    return text;
}

std::string Text(std::string_view term, int64_t first) { return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(first)}); }
std::string Text(std::string_view term, int64_t first, int64_t second) {
    return StringExtensions::SwapPlaceholders(Words::Translate(term), {std::to_string(first), std::to_string(second)});
}

int64_t SecondsUp(TimeSpan span) { return static_cast<int64_t>(std::ceil(static_cast<float>(span.TotalSeconds()))); }
}  // namespace

// ---- timestamps

DateTime TimeUtil::UnixTimeStampToDateTime(int64_t timeStamp) { return DateTime::OfTicks(timeStamp * TimeSpan::TicksPerMillisecond); }

DateTime TimeUtil::ConvertToLocal(int64_t utcTimestamp) {
    int64_t milliseconds = ((utcTimestamp % 1000) + 1000) % 1000;
    auto seconds = static_cast<std::time_t>((utcTimestamp - milliseconds) / 1000);
    std::tm local{};
    localtime_r(&seconds, &local);
    return FromCalendar(local, milliseconds);
}

int64_t TimeUtil::ToUnixTimestamp(DateTime time) {
    if (time.GetKind() == DateTime::Kind::Utc)
        return time.Ticks() / TimeSpan::TicksPerMillisecond;
    std::tm local{};
    local.tm_year = time.Year() - 1900;
    local.tm_mon = time.Month() - 1;
    local.tm_mday = time.Day();
    local.tm_hour = time.Hour();
    local.tm_min = time.Minute();
    local.tm_sec = time.Second();
    local.tm_isdst = -1;
    int64_t milliseconds = time.TimeOfDay().ticks / TimeSpan::TicksPerMillisecond % 1000;
    return static_cast<int64_t>(std::mktime(&local)) * 1000 + milliseconds;
}

int64_t TimeUtil::UtcNow() { return DeviceClock::UtcNow(); }

// ---- the calendar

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

// ---- texts

TimeSpan TimeUtil::GetRemainingTime(int64_t timeStamp) { return UnixTimeStampToDateTime(timeStamp) - GameTime::UtcNow(); }

std::string TimeUtil::GetRemainingTimeFormattedString(TimeSpan span) {
    if (span.TotalDays() >= 1)
        return span.Hours() <= 0 ? Text("Time/time_days_remaining", span.Days()) : Text("Time/time_days_hours_remaining", span.Days(), span.Hours());
    return GetRemainingTimeFormattedStringMaxHours(span);
}

std::string TimeUtil::GetRemainingTimeFormattedStringMaxHours(TimeSpan span) {
    if (span.TotalHours() >= 1) {
        auto hours = static_cast<int64_t>(span.TotalHours());
        return span.Minutes() <= 0 ? Text("Time/time_hours_remaining", hours) : Text("Time/time_hours_minutes_remaining", hours, span.Minutes());
    }
    if (span.TotalMinutes() >= 1)
        return Text("Time/time_minutes_seconds_remaining", span.Minutes(), span.Seconds());
    return Text("Time/time_seconds_remaining", SecondsUp(span));
}

std::string TimeUtil::GetTimeRemainingNumbersOnly(TimeSpan span) {
    return Compose(TwoDigits(std::max<int64_t>(0, static_cast<int64_t>(span.TotalHours()))), ':', TwoDigits(span.Minutes()), ':', TwoDigits(span.Seconds()));
}

std::string TimeUtil::GetPassedTimeFormattedString(TimeSpan span) {
    if (span.TotalDays() < 1)
        return "Today";
    return span.TotalDays() < 2 ? "Yesterday" : Compose(static_cast<int64_t>(span.TotalDays()), " Days Ago");
}

std::string TimeUtil::GetPassedTimeForFeedFormatSeconds(int64_t seconds) {
    auto span = TimeSpan::FromSeconds(seconds);
    return Compose(TwoDigits(span.Minutes()), ':', TwoDigits(span.Seconds()));
}
