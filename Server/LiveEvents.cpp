#include "Server/LiveEvents.h"

#include "Server/AnswerFaults.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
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

int32_t CalendarEntry::UnlockLevel() const {
    struct Rule {
        int32_t unlockLevel = 0;
        RECORD(Rule, unlockLevel)
    };
    Rule rule;
    if (record.IsObject())
        FromJson(record, rule);
    auto* settings = record.Find("settings");  // many records have the level in this object instead
    if (settings)
        FromJson(*settings, rule);
    return rule.unlockLevel;
}

void CalendarEntry::Check() const {
    Start();        // throws if the date is invalid
    UnlockLevel();  // throws if it isn't a number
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

// Returns an entry of an event with all its settings. If it has a member "use", it takes over the record and the competition of the entry
// with that index, except for what it sets itself.
Json CompleteEntry(const std::vector<Json>& entries, size_t index) {
    auto& entry = entries[index];
    auto* use = entry.Find("use");
    if (!use)
        return entry;

    size_t usedIndex = use->GetKind() == Json::Kind::Integer ? static_cast<size_t>(use->AsInteger()) : entries.size();
    bool canBeUsed = usedIndex < entries.size() && !entries[usedIndex].Find("use");
    if (!canBeUsed)
        throw JsonError(Compose(index, ": \"use\" is the number of another entry that has no \"use\" itself. The first one is 0"));

    auto completeEntry = entries[usedIndex];
    // Each entry has its own days. Otherwise, extending the runs of one entry would also move those of the others.
    std::erase_if(completeEntry.Items(), [](auto& member) { return member.Name() != "record" && member.Name() != "competition"; });
    auto changes = entry;
    changes.Set("use", Json());  // null removes this member, which is only for this function
    MergeJson(completeEntry, changes);
    return completeEntry;
}

// Reads the entries of an event. Throws for every mistake that would make a player's request fail later.
std::vector<CalendarEntry> ReadEntries(std::string_view event, const Json& json) {
    auto completeEntries = json;
    for (size_t i = 0; i < json.Items().size(); ++i)
        completeEntries.Items()[i] = CompleteEntry(json.Items(), i);

    std::vector<CalendarEntry> entries;
    FromJson(completeEntries, entries, {.refuseUnknown = true});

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
}  // namespace

// Returns the calendar of the events. A login asks for each event separately, so parses events.json only if it has changed. If it has a
// mistake then, the events keep their previous entries.
std::shared_ptr<const EventCalendar> LiveEvents::FindCalendar() {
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

LiveEvents::LiveEvents(Database& database) : _database(database), _calendar(FindCalendar()) {}

// ---- The current run of an event

namespace {
// A run of an event, which has the settings of one of the event's entries in events.json.
struct ScheduledRun {
    int64_t start = 0, end = 0;
    size_t entry = 0;  // index of the entry
    // When the run was stored:
    size_t entryCount = 0;  // number of entries that the event had
    std::string record;  // `record` of the entry

    bool IsGoingOn(int64_t now) const { return start <= now && now < end; }
    bool operator==(const ScheduledRun&) const = default;
};

// Reads a run from the only row that a table has for an event. Returns nothing if there is no row.
std::optional<ScheduledRun> ReadRun(const std::vector<Json>& rows) {
    if (rows.empty())
        return std::nullopt;
    auto& row = rows.front();
    return ScheduledRun{.start = row["start"].AsInteger(),
                        .end = row["end"].AsInteger(),
                        .entry = static_cast<size_t>(row["entry"].AsInteger()),
                        .entryCount = static_cast<size_t>(row["entries"].AsInteger()),
                        .record = row["record"].AsText()};
}

// Returns the run that events.json plans for this time, or nothing during a pause. Ignores runs that begin before `earliestStart`.
std::optional<ScheduledRun> FindPlannedRun(const std::vector<CalendarEntry>& entries, int64_t now, int64_t earliestStart) {
    for (size_t i = 0; i < entries.size(); ++i) {
        auto& entry = entries[i];
        int64_t firstStart = entry.Start();
        if (now < firstStart)
            continue;

        // The runs follow each other without a gap. After the last one there is a pause, and then they begin again.
        int64_t runLength = entry.days * Millis::Day;
        int64_t lengthOfAllRuns = runLength * entry.times;
        int64_t timeInPeriod = (now - firstStart) % (lengthOfAllRuns + entry.pause * Millis::Day);
        bool isPause = timeInPeriod >= lengthOfAllRuns;
        int64_t start = now - timeInPeriod % runLength;
        if (!isPause && start >= earliestStart)
            return ScheduledRun{.start = start, .end = start + runLength, .entry = i};
    }
    return std::nullopt;
}

// Returns the index of the entry that a stored run belongs to, or nothing if it was removed. Entries have no id, so this looks for the same
// record: first at the old index, then in the whole list.
std::optional<size_t> FindEntry(const ScheduledRun& run, const std::vector<CalendarEntry>& entries) {
    auto hasSameRecord = [&](const CalendarEntry& entry) { return entry.record.ToText() == run.record; };
    bool isInPlace = run.entry < entries.size() && hasSameRecord(entries[run.entry]);
    if (isInPlace)
        return run.entry;
    auto movedEntry = std::find_if(entries.begin(), entries.end(), hasSameRecord);
    if (movedEntry != entries.end())
        return static_cast<size_t>(movedEntry - entries.begin());

    // No entry has this record. If the list is shorter now, the entry was removed. Otherwise assume that its record was changed.
    bool isRemoved = run.entry >= entries.size() || entries.size() < run.entryCount;
    return isRemoved ? std::nullopt : std::optional(run.entry);
}

// Returns the last run if it still goes on. It keeps its end, even if events.json has other days now. Otherwise players would lose their
// album, or their steps in the Season Pass.
std::optional<ScheduledRun> ContinueRun(const ScheduledRun& last, const std::vector<CalendarEntry>& entries, int64_t now) {
    auto entry = FindEntry(last, entries);
    if (!entry)
        return std::nullopt;

    ScheduledRun run{.start = last.start, .end = last.end, .entry = *entry};
    // Developers can extend this run: they set "firstDay" to its first day, and increase "days". This works even after the old end. Fewer
    // days don't shorten the run.
    if (entries[*entry].Start() == run.start)
        run.end = std::max(run.end, run.start + entries[*entry].days * Millis::Day);
    return run.IsGoingOn(now) ? std::optional(run) : std::nullopt;
}

// Returns the run that is planned for this time. If the days in events.json were changed, it may overlap the last run. Then it begins when
// the last run has ended. If less than half of it is left by then, the run after it begins early instead, or nothing if there is a pause.
// Otherwise players could buy a Season Pass or begin an album that ends after two days.
std::optional<ScheduledRun> FindNextRun(const std::optional<ScheduledRun>& last, const std::vector<CalendarEntry>& entries, int64_t now,
                                        int64_t earliestStart) {
    auto next = FindPlannedRun(entries, now, earliestStart);
    bool endedEarly = last && last->end > now;  // its entry was removed, so don't wait for its end
    bool isOverlapped = next && last && next->start < last->end && !endedEarly;
    if (!isOverlapped)
        return next;

    auto losesMostOfItsTime = [&](const ScheduledRun& run) {
        int64_t lostTime = last->end - run.start, timeLeft = run.end - last->end;
        return timeLeft < lostTime;
    };
    while (next && losesMostOfItsTime(*next))  // the run after it may belong to another entry, and overlap the last run, too
        next = FindPlannedRun(entries, next->end, earliestStart);
    if (next)
        next->start = last->end;
    return next;
}

// Returns the run that is going on now, and stores it. `ordered` is the last run that a command has started or ended, if it doesn't go on
// now.
std::optional<ScheduledRun> ContinueOrBeginRun(Database& database, const std::string& name, const std::vector<CalendarEntry>& entries,
                                               int64_t now, const std::optional<ScheduledRun>& ordered) {
    // Rows from older versions of the server have neither "entries" nor "record".
    auto stored =
        ReadRun(database.Query("SELECT start, end, entry, coalesce(entries, 0) AS entries, coalesce(record, '') AS record "
                               "FROM liveEventRuns WHERE name = ?",
                               {name}));
    int64_t earliestStart = ordered ? ordered->start : 0;
    if (stored && stored->start < earliestStart)
        stored.reset();  // the command has ended this run

    auto run = stored ? ContinueRun(*stored, entries, now) : std::nullopt;
    if (!run)
        run = FindNextRun(stored ? stored : ordered, entries, now, earliestStart);
    if (!run)
        return std::nullopt;

    run->entryCount = entries.size();
    run->record = entries[run->entry].record.ToText();
    if (run != stored)
        database.Query("INSERT OR REPLACE INTO liveEventRuns(name, start, end, entry, entries, record) VALUES(?, ?, ?, ?, ?, ?)",
                       {name, run->start, run->end, static_cast<int64_t>(run->entry), static_cast<int64_t>(run->entryCount), run->record});
    return run;
}
}  // namespace

// Returns the current run of an event: a run that was started through "/control", or a run of the calendar. The start of a run is also its
// id.
std::optional<LiveEventRun> LiveEvents::Find(const std::string& name, int64_t now) {
    auto event = _calendar->find(name);
    if (event == _calendar->end())
        return std::nullopt;
    auto& entries = event->second;

    auto ordered =
        ReadRun(_database.Query("SELECT start, end, entry, 0 AS entries, '' AS record FROM liveEventOrders WHERE name = ?", {name}));
    bool isOrderedNow = ordered && ordered->IsGoingOn(now) && ordered->entry < entries.size();
    auto run = isOrderedNow ? ordered : ContinueOrBeginRun(_database, name, entries, now, ordered);
    if (!run)
        return std::nullopt;

    auto& settings = entries[run->entry];
    return LiveEventRun{
        .id = run->start, .start = run->start, .end = run->end, .record = settings.record, .competition = settings.competition};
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
