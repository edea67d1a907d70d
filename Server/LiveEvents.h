#pragma once

#include "Server/Messages.h"
#include "Utility/RecordTypes.h"

#include <map>
#include <memory>
#include <optional>

// The rules of a competition: how the server chooses the opponents, and how many points a level brings.
struct CompetitionRules {
    int32_t players = 0;                     // number of players in a group
    int32_t levelsADay = 0;                  // number of levels that a busy player wins per day
    int32_t bestPlace = 1, worstPlace = 1;   // a player who wins levelsADay ends between these places
    std::vector<int32_t> levelPoints = {1};  // points of the invented players for each level, repeated in this order
    std::string firstPlaces;                 // counter for first places in the hall of fame, such as "cupWon"
    int32_t target = 0;   // points to the finish of a race, which ends when three players have arrived; 0 if it isn't a race
    int32_t minutes = 0;  // how long each player can play after joining; 0: until the event ends
    int32_t teams = 0;    // number of teams in a group, if teams compete; bestPlace and worstPlace are then places of the player's team
    RECORD(CompetitionRules, players, levelsADay, bestPlace, worstPlace, levelPoints, firstPlaces, target, minutes, teams)

    void Check() const;  // throws JsonError if the rules are invalid
};

// One run of an event. Its id and start stay the same during the whole run.
struct LiveEventRun {
    int64_t id = 0, start = 0, end = 0;  // milliseconds since 1970
    Json record;                         // settings of the event that the game gets; null hides the event from the game
    CompetitionRules competition;

    bool IsVisible() const { return record.IsObject(); }
};

// A command for "/control" that starts or ends an event: {"event": {"name": "piggyBank", "minutes": 10}}
struct LiveEventOrder {
    std::string name;
    int32_t minutes = 0;  // duration from now on; 0 ends the event
    std::string entry;    // name of the entry in the calendar; if empty, the first one
    RECORD(LiveEventOrder, name, minutes, entry)
};

struct CalendarEntry {
    std::string name;      // unique; needed only if the event has several entries
    std::string firstDay;  // such as "2024-01-01"; days change at midnight UTC
    int32_t days = 0, pause = 0;
    int32_t times = 1;  // number of runs before the pause; for players, each run is a new event
    Json record;
    CompetitionRules competition;
    RECORD(CalendarEntry, name, firstDay, days, pause, times, record, competition)

    int64_t Start() const;
    int32_t UnlockLevel() const;  // "unlockLevel" in the record; 0 if there is none
    void Check() const;           // throws a JsonError that says what to change
};

// Returns the index of the entry with this name, or nothing if there is none. If the name is empty, looks for the entry at `index`.
std::optional<size_t> FindEntry(const std::vector<CalendarEntry>& entries, std::string_view name, size_t index = 0);

// Replaces or removes gifts of album pieces for players who have no album now. "withoutAlbum" says what replaces the gift, or is null to
// remove it. An example: {"RewardType": "CollectionPiece", "Amount": 2, "withoutAlbum": {...}}
void ReplaceAlbumGifts(Json& record, bool hasAlbum);

// Most events are the same for all players, who get the record that the calendar has under the event's name. If an event differs between
// players, register a function that returns the record for one player:
//
//     EVENT_ANSWER(walkingPath, DescribePath)  // std::optional<WalkingPath> DescribePath(RequestContext& context)
//
// The program doesn't start if an event has two such functions.
using EventAnswer = std::string (*)(RequestContext& context);
EventAnswer FindEventAnswer(std::string_view event);  // null if the calendar's record is used
bool RegisterEventAnswer(std::string_view event, std::string_view file, EventAnswer answer);

#define EVENT_ANSWER(name, Describe)     \
    static const bool isAnswered##name = \
        RegisterEventAnswer(#name, __FILE_NAME__, [](RequestContext& context) { return ToJson(Describe(context), {.omitNull = true}); });

// Registers the type of an event's record, if the server itself reads it. Mistakes in the record are then found when the calendar is read,
// and not only when players ask for the event.
//
//     EVENT_RECORD(carRace, CarRace)
//
using EventRecordCheck = void (*)(const Json& record);  // throws if the record can't be read
bool RegisterEventRecord(std::string_view event, EventRecordCheck check);

#define EVENT_RECORD(event, Record)                                                      \
    static const bool isRead##event = RegisterEventRecord(#event, [](const Json& json) { \
        Record record;                                                                   \
        FromJson(json, record, {.refuseUnknown = true});                                 \
    });

// The calendar of the events: assets/Server/events.json, and the events that were started or ended through "/control".
class LiveEvents {
public:
    explicit LiveEvents(Database& database);

    using EventCalendar = std::map<std::string, std::vector<CalendarEntry>>;
    static std::shared_ptr<const EventCalendar> FindCalendar();  // reads events.json if it has changed
    const EventCalendar& Calendar() const { return *_calendar; }
    std::optional<LiveEventRun> Find(const std::string& name, int64_t now);
    void Change(const LiveEventOrder& order, int64_t now);  // throws JsonError if there is no such event or entry

private:
    Database& _database;
    std::shared_ptr<const EventCalendar> _calendar;
};
