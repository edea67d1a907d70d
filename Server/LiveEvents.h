#pragma once

#include "Server/Database.h"
#include "Utility/RecordTypes.h"

#include <map>
#include <optional>

// One run of an event: the same in every answer.
struct LiveEventRun {
    int64_t id = 0, start = 0, end = 0;  // milliseconds since 1970
    Json record;                         // what players hear of it besides; null: nothing
};

// "/control" says it: {"event": {"name": "piggyBank", "minutes": 10}}
struct LiveEventOrder {
    std::string name;
    int32_t minutes = 0;  // that it runs, from now on; 0: it ends
    RECORD(LiveEventOrder, name, minutes)
};

struct CalendarEntry {
    std::string firstDay;  // "2024-01-01"; days change at midnight UTC
    int32_t days = 0, pause = 0;
    Json record;
    RECORD(CalendarEntry, firstDay, days, pause, record)

    int64_t Start() const;
};

// Which events run when: assets/Server/events.json, and what was ordered by hand.
class LiveEvents {
public:
    explicit LiveEvents(Database& database);

    std::optional<LiveEventRun> Find(const std::string& name, int64_t now);
    void Change(const LiveEventOrder& order, int64_t now);  // throws JsonError for an unknown one

private:
    Database& _database;
    std::map<std::string, std::vector<CalendarEntry>> _calendar;
};
