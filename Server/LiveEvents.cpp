#include "Server/LiveEvents.h"

#include "Server/Spoil.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Time/Millis.h"

#include <cstdio>
#include <mutex>
#include <stdexcept>

int64_t CalendarEntry::Start() const {
    int year = 0, month = 0, day = 0;
    if (std::sscanf(firstDay.c_str(), "%d-%d-%d", &year, &month, &day) != 3 || days <= 0 || pause < 0 || times <= 0)
        throw JsonError(Compose("an event needs a first day and its days: \"", firstDay, "\", ", days));
    return TimeUtil::ToUnixTimestamp(DateTime(year, month, day, 0, 0, 0, DateTime::Kind::Utc));
}

void CompetitionRules::Check() const {
    if (players < 0 || levelsADay < 0 || levelPoints.empty() || bestPlace < 1 || worstPlace < bestPlace || minutes < 0)
        throw JsonError("a competition needs points for levels, and places from the best to the worst");
}

void ChooseGifts(Json& record, bool hasAlbum) {
    if (!hasAlbum)
        std::erase_if(record.Items(), [](auto& item) {
            auto* other = item.Find("withoutAlbum");
            return other && other->IsNull();
        });
    for (auto& item : record.Items())
        ChooseGifts(item, hasAlbum);
    auto* found = record.Find("withoutAlbum");
    if (!found)
        return;
    auto changes = hasAlbum ? Json::Object() : *found;
    changes.Set("withoutAlbum", Json());
    LayOver(record, changes);
}

namespace {
struct EnteredAnswer {
    std::string_view file;
    EventAnswer answer;
};
std::map<std::string_view, EnteredAnswer>& EnteredAnswers() {
    static auto& answers = *new std::map<std::string_view, EnteredAnswer>;
    return answers;
}

std::map<std::string_view, EventRecordCheck>& EventRecordChecks() {
    static auto& checks = *new std::map<std::string_view, EventRecordCheck>;
    return checks;
}
}  // namespace

bool EnterEventRecord(std::string_view event, EventRecordCheck check) { return EventRecordChecks().try_emplace(event, check).second; }

EventAnswer FindEventAnswer(std::string_view event) {
    auto found = EnteredAnswers().find(event);
    return found == EnteredAnswers().end() ? nullptr : found->second.answer;
}

bool EnterEventAnswer(std::string_view event, std::string_view file, EventAnswer answer) {
    auto [known, isNew] = EnteredAnswers().try_emplace(event, file, answer);
    if (!isNew)
        throw std::logic_error(Compose("answers about events: ", event, " has one in ", known->second.file, " and one in ", file));
    return true;
}

// ---- the calendar

namespace {
using EventCalendar = LiveEvents::EventCalendar;

// Throws whatever would make it fail when players ask.
std::vector<CalendarEntry> ReadEntries(std::string_view event, const Json& json) {
    std::vector<CalendarEntry> entries;
    FromJson(json, entries, {.refuseUnknown = true});
    auto check = EventRecordChecks().find(event);
    for (auto& entry : entries) {
        entry.Start();
        entry.competition.Check();
        for (bool hasAlbum : {true, false})
            if (check != EventRecordChecks().end() && entry.record.IsObject()) {
                auto record = entry.record;
                ChooseGifts(record, hasAlbum);
                check->second(record);
            }
    }
    return entries;
}

// People write it while the server runs. An event that can't be read stays as it was before, or is left out.
EventCalendar ReadCalendar(std::string_view text, const EventCalendar& before) {
    EventCalendar calendar;
    auto read = [&] {
        for (auto& [name, json] : FromJson<std::map<std::string, Json>>(text))
            if (!Guard(Compose("events.json: ", name), [&] { calendar[name] = ReadEntries(name, json); }))
                if (auto known = before.find(name); known != before.end())
                    calendar.insert(*known);
    };
    return Guard("events.json", read) ? calendar : before;
}

// A login asks for each event by itself, so the calendar is only read anew when its file says something else.
std::shared_ptr<const EventCalendar> FindCalendar() {
    static std::mutex mutex;
    static std::optional<std::string> known;
    static auto calendar = std::make_shared<const EventCalendar>();
    auto text = FileUtils::ReadFromFile(Resources::Folder() + "/Server", "events.json").value_or("");
    std::lock_guard lock(mutex);
    if (text != known) {
        calendar = std::make_shared<const EventCalendar>(ReadCalendar(text, *calendar));
        known = std::move(text);
    }
    return calendar;
}
}  // namespace

LiveEvents::LiveEvents(Database& database) : _database(database), _calendar(FindCalendar()) {}

std::optional<LiveEventRun> LiveEvents::Find(const std::string& name, int64_t now) {
    auto found = _calendar->find(name);
    if (found == _calendar->end())
        return std::nullopt;
    auto& entries = found->second;
    int64_t orderedEnd = 0;
    for (auto& row : _database.Ask("SELECT start, end, entry FROM liveEventOrders WHERE name = ?", {name})) {
        int64_t start = row["start"].AsInteger();
        auto entry = static_cast<size_t>(row["entry"].AsInteger());
        orderedEnd = row["end"].AsInteger();
        if (entry < entries.size() && start <= now && now < orderedEnd)
            return LiveEventRun{start, start, orderedEnd, entries[entry].record, entries[entry].competition};
    }
    for (auto& entry : entries) {
        int64_t first = entry.Start(), length = entry.days * Millis::Day, period = length * entry.times + entry.pause * Millis::Day;
        if (now < first)
            continue;
        int64_t sinceFirst = (now - first) % period, start = now - sinceFirst % length, end = start + length;
        // One that began before the order ended has ended with it.
        if (sinceFirst < length * entry.times && start >= orderedEnd)
            return LiveEventRun{start, start, end, entry.record, entry.competition};
    }
    return std::nullopt;
}

void LiveEvents::Change(const LiveEventOrder& order, int64_t now) {
    auto entries = _calendar->find(order.name);
    if (entries == _calendar->end())
        throw JsonError(Compose("event: there is none called \"", order.name, "\" in events.json"));
    if (order.entry < 0 || static_cast<size_t>(order.entry) >= entries->second.size())
        throw JsonError(Compose("event: \"", order.name, "\" has ", entries->second.size(), " entries in events.json, the first is 0"));
    _database.Ask("INSERT OR REPLACE INTO liveEventOrders VALUES(?, ?, ?, ?)",
                  {order.name, now, now + order.minutes * Millis::Minute, order.entry});
    // Whoever competes in the run before ends with it.
    _database.Ask("UPDATE competitionGroups SET end = ?2 WHERE event = ?1 AND end > ?2", {order.name, now});
}
