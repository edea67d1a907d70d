#include "Server/LiveEvents.h"

#include "Server/Spoil.h"
#include "Utility/Files/FileUtils.h"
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
        throw JsonError(Compose("an event needs a first day and its days: ", firstDay));
    return TimeUtil::ToUnixTimestamp(DateTime(year, month, day, 0, 0, 0, DateTime::Kind::Utc));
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
}  // namespace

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

// A login asks for each event by itself, so the calendar is only read anew when its file says something else.
static std::shared_ptr<const LiveEvents::EventCalendar> ReadCalendar() {
    static std::mutex mutex;
    static std::string known;
    static std::shared_ptr<const LiveEvents::EventCalendar> calendar;
    auto text = FileUtils::ReadFromFile(Resources::Folder() + "/Server", "events.json").value_or("{}");
    std::lock_guard lock(mutex);
    if (!calendar || text != known) {
        auto read = std::make_shared<LiveEvents::EventCalendar>();
        FromJson(Json::Parse(text), *read, {.refuseUnknown = true});
        calendar = std::move(read);
        known = std::move(text);
    }
    return calendar;
}

LiveEvents::LiveEvents(Database& database) : _database(database), _calendar(ReadCalendar()) {}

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
