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

std::optional<size_t> FindEntry(const std::vector<CalendarEntry>& entries, std::string_view name, size_t index) {
    if (!name.empty()) {
        auto found = std::find_if(entries.begin(), entries.end(), [&](auto& entry) { return entry.name == name; });
        index = static_cast<size_t>(found - entries.begin());
    }
    return index < entries.size() ? std::optional(index) : std::nullopt;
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
// with that name, except for what it sets itself.
Json CompleteEntry(const std::vector<Json>& entries, size_t index) {
    auto& entry = entries[index];
    auto* use = entry.Find("use");
    if (!use)
        return entry;

    auto isUsed = [&](const Json& other) {
        auto* name = other.Find("name");
        return name && name->ToText() == use->ToText() && !other.Find("use");
    };
    auto usedEntry = std::find_if(entries.begin(), entries.end(), isUsed);
    if (usedEntry == entries.end())
        throw JsonError(Compose(index, ": \"use\" is the \"name\" of another entry that has no \"use\" itself"));

    auto completeEntry = *usedEntry;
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
            bool hasOwnName = !entries[i].name.empty() && FindEntry(entries, entries[i].name) == i;
            if (entries.size() > 1 && !hasOwnName)
                throw JsonError("if an event has several entries, each needs its own \"name\"");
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
    std::string entryName;
    size_t entry = 0;  // index of the entry; earlier versions of the server store only this, and not the name

    bool operator==(const ScheduledRun&) const = default;
};

// Reads a run from the only row that a table has for an event. Returns nothing if there is no row.
std::optional<ScheduledRun> ReadRun(const std::vector<Json>& rows) {
    if (rows.empty())
        return std::nullopt;
    auto& row = rows.front();
    return ScheduledRun{.start = row["start"].AsInteger(),
                        .end = row["end"].AsInteger(),
                        .entryName = row["entryName"].AsText(),
                        .entry = static_cast<size_t>(row["entry"].AsInteger())};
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
            return ScheduledRun{.start = start, .end = start + runLength, .entryName = entry.name, .entry = i};
    }
    return std::nullopt;
}

// Returns the last run if it still goes on, or nothing if its entry was removed. The run keeps its end, even if events.json has other days
// now. Otherwise players would lose their album, or their steps in the Season Pass.
std::optional<ScheduledRun> ContinueRun(const ScheduledRun& last, const std::vector<CalendarEntry>& entries, int64_t now) {
    auto index = FindEntry(entries, last.entryName, last.entry);
    if (!index)
        return std::nullopt;
    auto& entry = entries[*index];

    ScheduledRun run{.start = last.start, .end = last.end, .entryName = entry.name, .entry = *index};
    // Developers can extend this run: they set "firstDay" to its first day, and increase "days". This works even after the old end. Fewer
    // days don't shorten the run.
    if (entry.Start() == run.start)
        run.end = std::max(run.end, run.start + entry.days * Millis::Day);
    bool isGoingOn = run.start <= now && now < run.end;
    return isGoingOn ? std::optional(run) : std::nullopt;
}

// Returns the run that is planned for this time. If the days in events.json were changed, it may overlap the last run. Then it begins at
// `lastEnd`, when the last run has ended. If less than half of it is left by then, the run after it begins early instead, or nothing if
// there is a pause. Otherwise players could buy a Season Pass or begin an album that ends after two days.
std::optional<ScheduledRun> FindNextRun(const std::vector<CalendarEntry>& entries, int64_t now, int64_t earliestStart, int64_t lastEnd) {
    auto next = FindPlannedRun(entries, now, earliestStart);
    bool isOverlapped = next && next->start < lastEnd;
    if (!isOverlapped)
        return next;

    auto losesMostOfItsTime = [&](const ScheduledRun& run) {
        int64_t lostTime = lastEnd - run.start, timeLeft = run.end - lastEnd;
        return timeLeft < lostTime;
    };
    while (next && losesMostOfItsTime(*next))  // the run after it may belong to another entry, and overlap the last run, too
        next = FindPlannedRun(entries, next->end, earliestStart);
    if (next)
        next->start = lastEnd;
    return next;
}
}  // namespace

// Returns the current run of an event: a run that was started through "/control", or a run of the calendar. The start of a run is also its
// id.
std::optional<LiveEventRun> LiveEvents::Find(const std::string& name, int64_t now) {
    auto event = _calendar->find(name);
    if (event == _calendar->end())
        return std::nullopt;
    auto& entries = event->second;

    auto last = ReadRun(_database.Query("SELECT start, end, entry, entryName FROM liveEventRuns WHERE name = ?", {name}));
    auto ordered = ReadRun(_database.Query("SELECT start, end, entry, entryName FROM liveEventOrders WHERE name = ?", {name}));
    int64_t earliestStart = ordered ? ordered->start : 0;
    if (!last || last->start < earliestStart)
        last = ordered;  // the command has ended the run before it

    auto run = last ? ContinueRun(*last, entries, now) : std::nullopt;
    if (!run) {
        // If the end of the last run is still to come, its entry was removed. Then the next run doesn't wait for this end.
        int64_t lastEnd = last && last->end <= now ? last->end : 0;
        run = FindNextRun(entries, now, earliestStart, lastEnd);
    }
    if (!run)
        return std::nullopt;

    if (run != last)
        _database.Query("INSERT OR REPLACE INTO liveEventRuns(name, start, end, entry, entryName) VALUES(?, ?, ?, ?, ?)",
                        {name, run->start, run->end, static_cast<int64_t>(run->entry), run->entryName});
    auto& settings = entries[run->entry];
    return LiveEventRun{
        .id = run->start, .start = run->start, .end = run->end, .record = settings.record, .competition = settings.competition};
}

// Starts an event now, or ends it if the order has no minutes. This is stored, so it also counts after a restart of the server.
void LiveEvents::Change(const LiveEventOrder& order, int64_t now) {
    auto entries = _calendar->find(order.name);
    if (entries == _calendar->end())
        throw JsonError(Compose("event: there is none called \"", order.name, "\" in events.json"));
    auto entry = FindEntry(entries->second, order.entry);
    if (!entry)
        throw JsonError(Compose("event: \"", order.name, "\" has no entry called \"", order.entry, "\" in events.json"));

    _database.Query("INSERT OR REPLACE INTO liveEventOrders(name, start, end, entry, entryName) VALUES(?, ?, ?, ?, ?)",
                    {order.name, now, now + order.minutes * Millis::Minute, static_cast<int64_t>(*entry), entries->second[*entry].name});
    // The groups of the previous run end now.
    _database.Query("UPDATE competitionGroups SET end = ?2 WHERE event = ?1 AND end > ?2", {order.name, now});
}
