#include "Server/LiveEvents.h"

#include "Server/AnswerFaults.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Time/Millis.h"

#include <chrono>
#include <cstdio>
#include <mutex>
#include <stdexcept>

int64_t CalendarEntry::Start() const {
    int year = 0;
    unsigned month = 0, day = 0;
    std::sscanf(firstDay.c_str(), "%d-%u-%u", &year, &month, &day);
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!date.ok())
        throw JsonError(Compose("\"firstDay\" is a date such as \"2024-01-01\", not \"", firstDay, "\""));
    return std::chrono::sys_days(date).time_since_epoch().count() * Millis::Day;
}

void CalendarEntry::Check() const {
    Start();  // throws if the date is invalid
    if (days < 1 || times < 1 || pause < 0)
        throw JsonError("\"days\" and \"times\" are 1 or more, \"pause\" is 0 or more");
    competition.Check();
}

// Throws if the rules of a competition in events.json make no sense. A busy player, who wins `levelsADay` levels per day, ends between
// `bestPlace` and `worstPlace`.
void CompetitionRules::Check() const {
    auto refuse = [](std::string_view what) { throw JsonError(Compose("competition: ", what)); };
    if (players < 0 || levelsADay < 0 || minutes < 0)
        refuse("\"players\", \"levelsADay\" and \"minutes\" are 0 or more");
    if (levelPoints.empty())
        refuse("\"levelPoints\" needs at least one number");
    if (bestPlace < 1 || worstPlace < bestPlace)
        refuse("\"bestPlace\" is 1 or more, \"worstPlace\" no less than it");

    // If each player only has some minutes, "levelsADay" is the number of levels that a busy player wins in them.
    bool hasOwnTime = minutes > 0;
    int32_t levelsInMinutes = levelsADay;
    if (hasOwnTime && (levelsInMinutes == 0 || levelsInMinutes > minutes))
        refuse("with \"minutes\", \"levelsADay\" is what is won in them: at least one level, at most one a minute");
}

// Some gifts are pieces for the album, but not all players have an album. For players without one, "withoutAlbum" says how to change such a
// gift, or is null to remove it. Does this for all gifts in the record of an event.
void ReplaceAlbumGifts(Json& record, bool hasAlbum) {
    auto isOnlyForAlbum = [](auto& gift) {
        auto* withoutAlbum = gift.Find("withoutAlbum");
        return withoutAlbum && withoutAlbum->IsNull();
    };
    if (!hasAlbum)
        std::erase_if(record.Items(), isOnlyForAlbum);
    for (auto& item : record.Items())
        ReplaceAlbumGifts(item, hasAlbum);

    auto* withoutAlbum = record.Find("withoutAlbum");
    if (!withoutAlbum)
        return;
    auto changes = hasAlbum ? Json::Object() : *withoutAlbum;
    changes.Set("withoutAlbum", Json());  // null removes this member, because the game doesn't know it
    MergeJson(record, changes);
}

namespace {
struct RegisteredAnswer {
    std::string_view file;
    EventAnswer answer;
};
std::map<std::string_view, RegisteredAnswer>& RegisteredAnswers() {
    static auto& answers = *new std::map<std::string_view, RegisteredAnswer>;
    return answers;
}

std::map<std::string_view, EventRecordCheck>& EventRecordChecks() {
    static auto& checks = *new std::map<std::string_view, EventRecordCheck>;
    return checks;
}
}  // namespace

bool RegisterEventRecord(std::string_view event, EventRecordCheck check) { return EventRecordChecks().try_emplace(event, check).second; }

EventAnswer FindEventAnswer(std::string_view event) {
    auto found = RegisteredAnswers().find(event);
    return found == RegisteredAnswers().end() ? nullptr : found->second.answer;
}

bool RegisterEventAnswer(std::string_view event, std::string_view file, EventAnswer answer) {
    auto [known, isNew] = RegisteredAnswers().try_emplace(event, file, answer);
    if (!isNew)
        throw std::logic_error(Compose("answers about events: ", event, " has one in ", known->second.file, " and one in ", file));
    return true;
}

// ---- The calendar

namespace {
using EventCalendar = LiveEvents::EventCalendar;

// Throws if the server couldn't send the settings of an event to the game, for players with or without an album.
void CheckRecord(std::string_view event, const Json& record) {
    auto check = EventRecordChecks().find(event);
    if (check == EventRecordChecks().end() || !record.IsObject())
        return;  // the server doesn't read this record, or there is none, which hides the event from the game
    for (bool hasAlbum : {true, false}) {
        auto recordForPlayer = record;
        ReplaceAlbumGifts(recordForPlayer, hasAlbum);
        check->second(recordForPlayer);
    }
}

// Reads the entries of an event. Throws for every mistake that would make a player's request fail later.
std::vector<CalendarEntry> ReadEntries(std::string_view event, const Json& json) {
    std::vector<CalendarEntry> entries;
    FromJson(json, entries, {.refuseUnknown = true});

    for (size_t i = 0; i < entries.size(); ++i) {
        try {
            entries[i].Check();
            CheckRecord(event, entries[i].record);
        } catch (const JsonError& mistake) {
            throw JsonError(Compose(i, ": ", mistake.what()));
        }
    }
    return entries;
}

// Reads events.json, which developers can edit while the server runs. If an event can't be read, its previous version stays in use. If
// there is no previous version, the event is left out.
EventCalendar ReadCalendar(std::string_view text, const EventCalendar& previous) {
    std::map<std::string, Json> events;
    auto parse = [&] {
        auto file = Json::Parse(text);
        for (auto& event : file.Items()) {
            bool isDuplicate = file.Find(event.Name()) != &event;
            if (isDuplicate)
                ReportFailure(Compose("events.json: ", event.Name()),
                              "stands there twice, and only the last one counts: put all entries into one list");
        }
        FromJson(file, events);
    };
    bool isParsed = Guard("events.json", parse);
    if (!isParsed)
        return previous;

    EventCalendar calendar;
    for (auto& [name, json] : events) {
        bool isValid = Guard(Compose("events.json: ", name), [&] { calendar[name] = ReadEntries(name, json); });
        if (isValid)
            continue;
        auto previousEntries = previous.find(name);
        if (previousEntries != previous.end())
            calendar.insert(*previousEntries);
    }
    return calendar;
}

// Returns the calendar of the events. A login asks for each event separately, so parses events.json only if it has changed. If it has a
// mistake then, the events keep their previous entries.
std::shared_ptr<const EventCalendar> FindCalendar() {
    static std::mutex mutex;
    static std::optional<std::string> parsedText;
    static auto calendar = std::make_shared<const EventCalendar>();

    auto text = FileUtils::ReadFromFile(Resources::Folder() + "/Server", "events.json").value_or("");
    std::lock_guard lock(mutex);
    if (text != parsedText) {
        calendar = std::make_shared<const EventCalendar>(ReadCalendar(text, *calendar));
        parsedText = std::move(text);
    }
    return calendar;
}
}  // namespace

LiveEvents::LiveEvents(Database& database) : _database(database), _calendar(FindCalendar()) {}

// Returns the run of an event that is going on now: one that was started through "/control", or one of the calendar. The start of a run is
// also its id.
std::optional<LiveEventRun> LiveEvents::Find(const std::string& name, int64_t now) {
    auto event = _calendar->find(name);
    if (event == _calendar->end())
        return std::nullopt;
    auto& entries = event->second;
    auto makeRun = [&entries](int64_t start, int64_t end, size_t entry) {
        return LiveEventRun{
            .id = start, .start = start, .end = end, .record = entries[entry].record, .competition = entries[entry].competition};
    };

    int64_t orderedEnd = 0;  // when the last command's run ends, or when the command has ended the event
    // There is at most one row, because each command replaces the earlier one.
    for (auto& order : _database.Query("SELECT start, end, entry FROM liveEventOrders WHERE name = ?", {name})) {
        int64_t start = order["start"].AsInteger();
        auto entry = static_cast<size_t>(order["entry"].AsInteger());
        orderedEnd = order["end"].AsInteger();
        if (entry < entries.size() && start <= now && now < orderedEnd)
            return makeRun(start, orderedEnd, entry);
    }

    std::optional<LiveEventRun> run;
    size_t entryOfRun = 0;
    for (; entryOfRun < entries.size(); ++entryOfRun) {
        auto& entry = entries[entryOfRun];
        int64_t firstStart = entry.Start();
        if (now < firstStart)
            continue;

        // The runs follow each other without a gap. After the last one there is a pause, and then they begin again.
        int64_t runLength = entry.days * Millis::Day;
        int64_t lengthOfAllRuns = runLength * entry.times;
        int64_t timeInPeriod = (now - firstStart) % (lengthOfAllRuns + entry.pause * Millis::Day);
        bool isPause = timeInPeriod >= lengthOfAllRuns;
        int64_t start = now - timeInPeriod % runLength;
        bool wasEndedByOrder = start < orderedEnd;  // a command has ended or replaced each run that began before
        if (!isPause && !wasEndedByOrder) {
            run = makeRun(start, start + runLength, entryOfRun);
            break;
        }
    }

    // A run that has begun goes on until its end, even if events.json has other days now. Otherwise players would lose their album, or
    // their steps in the Season Pass. But if entries were removed, the run would get the settings of another entry.
    auto entryCount = static_cast<int64_t>(entries.size());
    for (auto& begun :
         _database.Query("SELECT start, end, entry, coalesce(entries, 0) AS entries FROM liveEventRuns WHERE name = ?", {name})) {
        int64_t start = begun["start"].AsInteger(), end = begun["end"].AsInteger();
        auto entry = static_cast<size_t>(begun["entry"].AsInteger());
        int64_t entryCountThen = begun["entries"].AsInteger();
        bool isSameRun = run && run->start == start;  // events.json may have given it another end, or another place in the list
        if (isSameRun && run->end == end && entryOfRun == entry && entryCount == entryCountThen)
            return run;
        bool goesOn = start <= now && now < end && start >= orderedEnd && entry < entries.size() && entryCount >= entryCountThen;
        if (goesOn && !isSameRun)
            return makeRun(start, end, entry);
    }
    if (run)
        _database.Query("INSERT OR REPLACE INTO liveEventRuns(name, start, end, entry, entries) VALUES(?, ?, ?, ?, ?)",
                        {name, run->start, run->end, static_cast<int64_t>(entryOfRun), entryCount});
    return run;
}

// Starts an event now, or ends it if the order has no minutes. This is stored, so it also counts after a restart of the server.
void LiveEvents::Change(const LiveEventOrder& order, int64_t now) {
    auto entries = _calendar->find(order.name);
    if (entries == _calendar->end())
        throw JsonError(Compose("event: there is none called \"", order.name, "\" in events.json"));
    if (order.entry < 0 || static_cast<size_t>(order.entry) >= entries->second.size())
        throw JsonError(Compose("event: \"", order.name, "\" has ", entries->second.size(), " entries in events.json, the first is 0"));

    _database.Query("INSERT OR REPLACE INTO liveEventOrders(name, start, end, entry) VALUES(?, ?, ?, ?)",
                    {order.name, now, now + order.minutes * Millis::Minute, order.entry});
    // The groups of the previous run end now.
    _database.Query("UPDATE competitionGroups SET end = ?2 WHERE event = ?1 AND end > ?2", {order.name, now});
}
