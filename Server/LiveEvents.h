#pragma once

#include "Server/Messages.h"
#include "Utility/RecordTypes.h"

#include <map>
#include <memory>
#include <optional>

// Whom players meet where they compete.
struct CompetitionRules {
    int32_t players = 0;                     // in a group
    int32_t levelsADay = 0;                  // whoever wins so many ...
    int32_t bestPlace = 1, worstPlace = 1;   // ... ends between these places
    std::vector<int32_t> levelPoints = {1};  // what their levels bring to the others, in turn
    std::string firstPlaces;                 // where they count in the hall of fame: "cupWon"
    int32_t target = 0;   // points to the finish of a race, which is over once three have arrived; 0: it goes on to the end
    int32_t minutes = 0;  // that each player has from joining on; 0: until the event ends
    int32_t teams = 0;    // in a group, where teams compete; then the places are the team's
    RECORD(CompetitionRules, players, levelsADay, bestPlace, worstPlace, levelPoints, firstPlaces, target, minutes, teams)

    void Check() const;  // throws JsonError for rules by which nobody can play
};

// One run of an event: the same in every answer.
struct LiveEventRun {
    int64_t id = 0, start = 0, end = 0;  // milliseconds since 1970
    Json record;                         // what players hear of it besides; null: nothing
    CompetitionRules competition;
};

// "/control" says it: {"event": {"name": "piggyBank", "minutes": 10}}
struct LiveEventOrder {
    std::string name;
    int32_t minutes = 0;  // that it runs, from now on; 0: it ends
    int32_t entry = 0;    // which of several in the calendar
    RECORD(LiveEventOrder, name, minutes, entry)
};

struct CalendarEntry {
    std::string firstDay;  // "2024-01-01"; days change at midnight UTC
    int32_t days = 0, pause = 0;
    int32_t times = 1;  // that it runs before the pause, each time anew
    Json record;
    CompetitionRules competition;
    RECORD(CalendarEntry, firstDay, days, pause, times, record, competition)

    int64_t Start() const;
    void Check() const;  // throws JsonError, which says what to change
};

// Who has no album now gets another gift than its pieces: {"RewardType": "CollectionPiece", "Amount": 2, "withoutAlbum": {...}}, or
// with null none at all.
void ChooseGifts(Json& record, bool hasAlbum);

// Most events are the same for everybody: players hear what the calendar has under the event's name. Where it isn't so, whoever
// knows the event enters what one player hears of it:
//
//     EVENT_ANSWER(walkingPath, DescribePath)  // std::optional<WalkingPath> DescribePath(Question& question)
//
// A second answer for the same event is refused when the program starts.
using EventAnswer = std::string (*)(Question& question);
EventAnswer FindEventAnswer(std::string_view event);  // null: the calendar's
bool EnterEventAnswer(std::string_view event, std::string_view file, EventAnswer answer);

#define EVENT_ANSWER(name, Describe)     \
    static const bool isAnswered##name = \
        EnterEventAnswer(#name, __FILE_NAME__, [](Question& question) { return ToJson(Describe(question), {.omitNull = true}); });

// What the server itself reads of an event's record. So a mistake there is found with the calendar, and not when players ask.
//
//     EVENT_RECORD(carRace, CarRace)
//
using EventRecordCheck = void (*)(const Json& record);  // throws what can't be read
bool EnterEventRecord(std::string_view event, EventRecordCheck check);

#define EVENT_RECORD(event, Record)                                                   \
    static const bool isRead##event = EnterEventRecord(#event, [](const Json& json) { \
        Record record;                                                                \
        FromJson(json, record, {.refuseUnknown = true});                              \
    });

// Which events run when: assets/Server/events.json, and what was ordered by hand.
class LiveEvents {
public:
    explicit LiveEvents(Database& database);

    using EventCalendar = std::map<std::string, std::vector<CalendarEntry>>;
    const EventCalendar& Calendar() const { return *_calendar; }
    std::optional<LiveEventRun> Find(const std::string& name, int64_t now);
    void Change(const LiveEventOrder& order, int64_t now);  // throws JsonError for an unknown one

private:
    Database& _database;
    std::shared_ptr<const EventCalendar> _calendar;
};
