#pragma once

#include "Utility/Time/DateTime.h"

#include <string>
#include <vector>

// Converts between timestamps (milliseconds since 1970), dates and countdown texts. Weeks start on Monday.
class TimeUtil {
public:
    static int64_t ToMillisFromMin(int32_t minutes) { return int64_t{minutes} * 60000; }
    static DateTime UnixTimeStampToDateTime(int64_t timeStamp);  // in UTC, but with the kind Unspecified
    static DateTime ConvertToLocal(int64_t utcTimestamp);
    static int64_t ToUnixTimestamp(DateTime time);  // reads the date as local time, unless its kind is Utc
    static int64_t UtcNow();                        // by the device's clock; game rules use GameTime

    static DateTime GetDateZeroTime(DateTime date);
    static bool DatesAreInSameMonth(DateTime a, DateTime b) { return a.Month() == b.Month() && a.Year() == b.Year(); }
    static bool AreSameDates(DateTime a, DateTime b) { return a.Day() == b.Day() && DatesAreInSameMonth(a, b); }
    static bool DatesAreInTheSameWeek(DateTime a, DateTime b);
    static DateTime ForwardToNextMonth(DateTime date);  // the first day of the next month
    static DateTime ForwardToEndOfMonth(DateTime date) { return ForwardToNextMonth(date).AddDays(-1); }
    static DateTime ForwardToDayOfMonth(DateTime date, int day) { return {date.Year(), date.Month(), day}; }
    static DateTime ForwardToNextWeek(DateTime date) { return date.AddDays(7 - GetDayValue(date.DayOfWeek())); }
    static DateTime ForwardToDayOfWeek(DateTime date, DayOfWeek day) {
        return date.AddDays(GetDayValue(day) - GetDayValue(date.DayOfWeek()));
    }
    static int GetDayValue(DayOfWeek day) { return (static_cast<int>(day) + 6) % 7; }
    static DateTime ChangeTime(DateTime date, int hours, int minutes, int seconds, int milliseconds);
    static DateTime ChangeKind(DateTime date, DateTime::Kind kind);
    static std::vector<DateTime> GetDateTimeRange(int64_t timestampFrom, int64_t timestampTo);  // every day from the first to the last
    static DateTime GetTodayMidnight() { return UnixTimeStampToDateTime(UtcNow()).Date(); }

    // The time from now until a timestamp, or a text for it in the player's language, such as "2d 4h", "3h 5m" or "40s". Negative if the
    // timestamp has passed.
    static TimeSpan GetRemainingTime(int64_t timeStamp);
    static std::string GetRemainingTimeFormattedString(int64_t timeStamp) {
        return GetRemainingTimeFormattedString(GetRemainingTime(timeStamp));
    }
    static std::string GetRemainingTimeFormattedString(TimeSpan span);
    static std::string GetRemainingTimeFormattedStringMaxHours(int64_t timeStamp) {
        return GetRemainingTimeFormattedStringMaxHours(GetRemainingTime(timeStamp));
    }
    static std::string GetRemainingTimeFormattedStringMaxHours(TimeSpan span);
    static std::string GetRemainingTimeNumberString(int64_t timeStamp) { return GetTimeRemainingNumbersOnly(GetRemainingTime(timeStamp)); }
    static std::string GetTimeRemainingNumbersOnly(TimeSpan span);  // "26:03:04"
    static std::string GetPassedTimeFormattedString(TimeSpan span);
    static std::string GetPassedTimeForFeedFormatSeconds(int64_t seconds);
};
