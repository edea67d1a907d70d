#pragma once

#include <compare>
#include <cstdint>

// A duration in ticks of 100 ns. If it is negative, so are its days, hours, minutes and seconds.
class TimeSpan {
public:
    static constexpr int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerDay = 86'400 * TicksPerSecond;

    int64_t ticks = 0;

    static constexpr TimeSpan Milliseconds(int64_t count) { return {count * TicksPerMillisecond}; }
    static constexpr TimeSpan FromSeconds(int64_t count) { return {count * TicksPerSecond}; }
    static constexpr TimeSpan FromDays(int64_t count) { return {count * TicksPerDay}; }

    int Days() const { return static_cast<int>(ticks / TicksPerDay); }
    int Hours() const { return static_cast<int>(ticks / (3600 * TicksPerSecond) % 24); }
    int Minutes() const { return static_cast<int>(ticks / (60 * TicksPerSecond) % 60); }
    int Seconds() const { return static_cast<int>(ticks / TicksPerSecond % 60); }
    double TotalDays() const { return static_cast<double>(ticks) / TicksPerDay; }
    double TotalHours() const { return TotalDays() * 24; }
    double TotalMinutes() const { return static_cast<double>(ticks) / (60.0 * TicksPerSecond); }
    double TotalSeconds() const { return static_cast<double>(ticks) / TicksPerSecond; }

    auto operator<=>(const TimeSpan&) const = default;
};

enum class DayOfWeek : uint8_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// A date with a time of day. Most objects have the kind Unspecified: if they are made from a timestamp, they show UTC, but
// TimeUtil::ToUnixTimestamp reads them as the device's local time. Don't change this, because stored days depend on it.
class DateTime {
public:
    enum class Kind : uint8_t { Unspecified, Utc, Local };

    DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);
    static DateTime OfTicks(int64_t ticksSince1970, Kind kind = Kind::Unspecified);

    int Year() const { return GetDate().year; }
    int Month() const { return GetDate().month; }
    int Day() const { return GetDate().day; }
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    ::DayOfWeek DayOfWeek() const;
    TimeSpan TimeOfDay() const;
    DateTime Date() const;  // the same day at midnight
    Kind GetKind() const { return _kind; }
    int64_t Ticks() const { return _ticks; }

    DateTime AddDays(int64_t days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddMonths(int months) const;  // takes the last day of the month if the day doesn't exist there

    DateTime operator+(TimeSpan span) const { return OfTicks(_ticks + span.ticks, _kind); }
    TimeSpan operator-(DateTime other) const { return {_ticks - other._ticks}; }
    bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
    auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }

private:
    struct CalendarDate {
        int year, month, day;
    };
    CalendarDate GetDate() const;

    int64_t _ticks = 0;  // since 1970-01-01 00:00 in its own time zone
    Kind _kind = Kind::Unspecified;
};
