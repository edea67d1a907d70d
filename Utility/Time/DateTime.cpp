#include "Utility/Time/DateTime.h"

#include <chrono>
#include <stdexcept>

namespace {
using namespace std::chrono;

int64_t FloorDays(int64_t ticks) {
    int64_t days = ticks / TimeSpan::TicksPerDay;
    return ticks % TimeSpan::TicksPerDay < 0 ? days - 1 : days;
}
}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : _kind(kind) {
    year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                        std::chrono::day(static_cast<unsigned>(day))};
    if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw std::out_of_range("there is no such date");
    _ticks =
        sys_days(date).time_since_epoch().count() * TimeSpan::TicksPerDay + ((hour * 60 + minute) * 60 + second) * TimeSpan::TicksPerSecond;
}

DateTime DateTime::OfTicks(int64_t ticksSince1970, Kind kind) {
    DateTime time;
    time._ticks = ticksSince1970;
    time._kind = kind;
    return time;
}

DateTime::CalendarDate DateTime::GetDate() const {
    year_month_day date{sys_days(days(FloorDays(_ticks)))};
    return {static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day()))};
}

::DayOfWeek DateTime::DayOfWeek() const { return static_cast<::DayOfWeek>(weekday(sys_days(days(FloorDays(_ticks)))).c_encoding()); }

TimeSpan DateTime::TimeOfDay() const { return {_ticks - FloorDays(_ticks) * TimeSpan::TicksPerDay}; }

DateTime DateTime::Date() const { return OfTicks(FloorDays(_ticks) * TimeSpan::TicksPerDay, _kind); }

DateTime DateTime::AddMonths(int count) const {
    auto date = GetDate();
    auto moved = year(date.year) / month(static_cast<unsigned>(date.month)) + months(count);
    year_month_day day = moved / std::chrono::day(static_cast<unsigned>(date.day));
    if (!day.ok())
        day = moved / last;
    return OfTicks(sys_days(day).time_since_epoch().count() * TimeSpan::TicksPerDay + TimeOfDay().ticks, _kind);
}
