/*
 * Checks how live events follow their calendar in events.json while that file changes under a
 * running server. The fixture writes a calendar into a temporary folder and has new LiveEvents
 * objects read it. Some tests compare the loaded entries and the log, others call Find at chosen
 * times to see which run goes on. Find remembers the runs it has begun, so the order of writes and
 * lookups is part of what these tests check, and days are asked for in rising order. The last two
 * tests need no calendar: they check the replacement of album gifts and the registry of event
 * answers.
 */
#include "Server/LiveEvents.h"
#include "TempFolder.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Time/Millis.h"

#include <gtest/gtest.h>

#include <chrono>

namespace {
// Changes events.json while the server runs.
class EventCalendar : public testing::Test {
protected:
    // Members are initialized before this body runs, so `_assets` has already kept the old folder
    // when SetFolder replaces it.
    EventCalendar() {
        Resources::SetFolder(folder.path);
        // The listener captures nothing, which is why `log` has to be static. Each message gets a
        // line break, so a test can compare the whole log and see whether a message came twice.
        SetLogListener([](LogLevel, std::string_view text) { log += Compose(text, '\n'); });
    }
    // This body runs before the members are destroyed, so the resources point back to the old
    // folder before `folder` goes away, and no later message reaches this listener.
    ~EventCalendar() {
        SetLogListener(nullptr);
        Resources::SetFolder(_assets);
    }

    // Writes the file. Returns the events that the server knows then, with their days. `log` then has the server's messages about the file.
    std::string Write(std::string_view text) {
        // The file comes first and the log is cleared after it, so `log` holds just what the
        // following three loads say.
        FileUtils::WriteToFile(folder.path + "/Server", "events.json", text);
        log.clear();
        std::string events;
        // Each login loads the events, but only the first one may log the mistakes in the file.
        for (int logins = 0; logins < 3; ++logins) {
            // Starting anew on each pass means that the result shows the third load. A calendar
            // that was right only on the first load would be noticed.
            events.clear();
            for (auto& [name, entries] : LiveEvents(database).Calendar())
                events += Compose(events.empty() ? "" : ", ", name, ' ', entries.at(0).days);
        }
        return events;
    }

    // Shared by all tests of the fixture, so its text outlives a test until Write clears it.
    static inline std::string log;
    TempFolder folder;
    Database database{":memory:"};

private:
    std::string _assets = Resources::Folder();
};
}  // namespace

// An invalid event must not harm the others. If an earlier valid version of it is known, that one
// stays in use, otherwise the event is left out.
TEST_F(EventCalendar, KeepsValidEventsWhenOthersAreInvalid) {
    constexpr auto Pig = R"("pig": [{"firstDay": "2024-01-01", "days": 7}])";
    // Starts from a valid calendar without events, so the invalid race below has no earlier
    // version to fall back to.
    Write("{}");
    EXPECT_EQ(Write(Compose("{", Pig, R"(, "race": [{"firstDay": "2024-01-01", "day": 3}]})")), "pig 7") << "is left out";
    EXPECT_EQ(log, "events.json: race: 0: CalendarEntry has no member \"day\"\n") << "said once";
    // This valid race of 3 days is the version that all the invalid ones below must leave in
    // place.
    EXPECT_EQ(Write(Compose("{", Pig, R"(, "race": [{"firstDay": "2024-01-01", "days": 3}]})")), "pig 7, race 3");
    EXPECT_EQ(log, "");
    struct Case {
        const char *text, *says;
    };
    // Naming Case in the first element gives the list its type, so the other elements can be plain
    // braces. Each pair is an invalid race and a part of the message that must point to the
    // mistake, for example 61 levels a day in a competition of 60 minutes.
    for (auto [race, says] : {
             Case{R"([{"firstDay": "2024-01-01", "days": "3"}])", "0: days: expected a whole number"},
             {R"([{"firstDay": "2024-13-01", "days": 3}])", "0: \"firstDay\""},
             {R"([{"firstDay": "01.01.2024", "days": 3}])", "not \"01.01.2024\""},
             {R"([{"firstDay": "2024-01-01"}])", "0: \"days\""},
             {R"([{"firstDay": "2024-01-01", "days": 3, "competition": {"levelPoints": []}}])", "\"levelPoints\""},
             {R"([{"firstDay": "2024-01-01", "days": 3, "competition": {"minutes": 60}}])", "0: competition: with \"minutes\""},
             {R"([{"firstDay": "2024-01-01", "days": 3, "competition": {"minutes": 60, "levelsADay": 61}}])", "at most one a minute"},
             {R"([{"firstDay": "2024-01-01", "days": 3, "record": {"settings": {"unlockLevel": "9"}}}])", "0: unlockLevel"},
             {R"({"firstDay": "2024-01-01", "days": 3})", "expected a list"},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"firstDay": "2024-02-01", "days": 3}])",
              "race: 1: if an event has several entries, each needs its own \"name\""},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"name": "a", "firstDay": "2024-02-01", "days": 3}])",
              "race: 1: if an event has several entries, each needs its own \"name\""},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"name": "b", "use": "c", "firstDay": "2024-02-01"}])",
              "race: 1: \"use\""},
             {R"([{"firstDay": "2024-01-01", "days": 3}, {"name": "b", "use": 0, "firstDay": "2024-02-01"}])", "race: 1: \"use\""},
             {R"([{"name": "a", "use": "a", "firstDay": "2024-01-01", "days": 3}])", "race: 0: \"use\""},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"name": "b", "use": "a", "firstDay": "2024-02-01"}])",
              "race: 1: \"days\""},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"name": "b", "use": "a", "firstDay": "2024-02-01"},
                  {"name": "c", "use": "b", "firstDay": "2024-03-01"}])",
              "race: 2: \"use\""},
             {R"([{"name": "a", "firstDay": "2024-01-01", "days": 3}, {"name": "b", "use": "a"}])", "race: 1: \"firstDay\""},
         }) {
        // The pig goes from 7 to 8 days, which proves that the new file was read, while the race
        // keeps its 3 days from the last valid version.
        EXPECT_EQ(Write(Compose(R"({"pig": [{"firstDay": "2024-01-01", "days": 8}], "race": )", race, "}")), "pig 8, race 3") << race;
        EXPECT_TRUE(log.starts_with("events.json: race: ") && log.find(says) != log.npos) << log;
    }
    // Here the file as a whole is unusable: empty, with a syntax error, or a list where an object
    // is needed. Then every event stays as it was.
    for (auto* text : {"", "{\n\"pig\": [,]}", "[]"}) {
        EXPECT_EQ(Write(text), "pig 8, race 3") << text;
        EXPECT_TRUE(log.starts_with("events.json: ")) << log;
    }
    // The second line is `"pig" [}`. The name with its quotes takes columns 1 to 5 and the space
    // column 6, so the bracket in place of the colon is at column 7.
    EXPECT_EQ(Write("{\n\"pig\" [}"), "pig 8, race 3");
    EXPECT_EQ(log, "events.json: line 2, column 7: expected a colon\n");
    // The later of two equal names wins, so the pig has 9 days and not 7. The race is gone because
    // a readable file that doesn't mention an event removes it, unlike one with a mistake in it.
    EXPECT_EQ(Write(Compose("{", Pig, R"(, "pig": [{"firstDay": "2024-01-01", "days": 9}]})")), "pig 9");
    EXPECT_TRUE(log.starts_with("events.json: pig: stands there twice")) << log;
}

// If it also took over the days, extending one album would move the other albums.
TEST_F(EventCalendar, EntryWithUseTakesOverSettingsButNotDays) {
    // The jar refers to an entry that stands after it, so the order in the list must not matter
    // for "use".
    Write(R"({"cup": [
        {"name": "jar", "use": "cup", "firstDay": "2024-01-03", "days": 3,
         "record": {"gifts": [5], "texts": {"title": "jar", "hint": null}, "help": {"page": 2}}, "competition": {"firstPlaces": "jars"}},
        {"name": "cup", "firstDay": "2024-01-01", "days": 2, "pause": 5,
         "record": {"level": 9, "gifts": [1, 2], "texts": {"title": "cup", "hint": "win"}, "help": "none"},
         "competition": {"players": 50, "firstPlaces": "cups"}}]})");
    EXPECT_EQ(log, "");
    LiveEvents events(database);
    // Objects are merged member by member, as in a JSON merge patch: "level" and "players" come
    // from the cup, the jar's own title wins, and null removes the hint. Other values are replaced
    // as a whole, so the gifts are [5] and not [5, 2]. The pause of 5 is not taken over, and "use"
    // itself is gone.
    EXPECT_EQ(
        ToJson(events.Calendar().at("cup").at(0), {.omitDefaults = true}),
        R"({"name":"jar","firstDay":"2024-01-03","days":3,"record":{"level":9,"gifts":[5],"texts":{"title":"jar"},"help":{"page":2}},)"
        R"("competition":{"players":50,"firstPlaces":"jars"}})");
}

// Otherwise a change of the calendar would take away the album of each player.
TEST_F(EventCalendar, RunThatHasBegunKeepsItsDays) {
    // Days since 1970-01-01. All days below are counted from this one, so 2024-02-20 is day 50.
    constexpr int64_t FirstDay = 19'723;  // 2024-01-01
    // The tests that call Find make the tables first. Those that only read the calendar do without
    // them.
    MessageFamily::MakeTables(database);
    auto daysOfRun = [&](int64_t day) {
        // Find may begin a run and remember it, so each call affects the later ones. Without a
        // run, value() throws and the test fails.
        auto run = LiveEvents(database).Find("album", (FirstDay + day) * Millis::Day).value();
        return std::pair(run.start / Millis::Day - FirstDay, run.end / Millis::Day - FirstDay);
    };
    Write(R"({"album": [{"firstDay": "2024-01-01", "days": 50}]})");
    // Runs of 50 days from day 0 are 0-50 and 50-100, so day 70 is in the second one. This call
    // makes it the current run for the checks below.
    EXPECT_EQ(daysOfRun(70), std::pair(50L, 100L));
    for (auto* firstDay : {"2024-01-01", "2024-02-20"}) {  // of the first run, and of the current one
        Write(Compose(R"({"album": [{"firstDay": ")", firstDay, R"(", "days": 25}]})"));
        EXPECT_EQ(daysOfRun(74), std::pair(50L, 100L)) << "although a run of 25 days would begin on the same day as the current one";
    }
    // The new plan has a run 60-120 around day 80, but the current one neither ends early nor
    // gives way to it.
    Write(R"({"album": [{"firstDay": "2024-01-01", "days": 60}]})");
    EXPECT_EQ(daysOfRun(80), std::pair(50L, 100L));
    // The planned run 50-105 starts on the same day as the current one and ends later, so the
    // current run gets the new end. With 25 days it would have ended earlier, and nothing changed.
    Write(R"({"album": [{"firstDay": "2024-02-20", "days": 55}]})");
    EXPECT_EQ(daysOfRun(80), std::pair(50L, 105L)) << "can be extended";
    EXPECT_EQ(daysOfRun(105), std::pair(105L, 160L));
    Write(R"({"album": [{"firstDay": "2024-01-01", "days": 120}]})");
    EXPECT_EQ(daysOfRun(159), std::pair(105L, 160L));
    // The plan is now 0-120, 120-240. Its second run should have begun on day 120, but the last
    // one lasts until day 160, so it begins there and still ends on day 240.
    EXPECT_EQ(daysOfRun(160), std::pair(160L, 240L)) << "begins after the last run, not before its end";
    EXPECT_EQ(daysOfRun(239), std::pair(160L, 240L));
    Write(R"({"album": [{"firstDay": "2024-01-03", "days": 120}]})");
    // 2024-01-03 is day 2, so the plan has runs 122-242 and 242-362. On day 240 only two days of
    // the first are left, so the next one begins early and lasts 122 days.
    EXPECT_EQ(daysOfRun(240), std::pair(240L, 362L)) << "no album of two days";
    EXPECT_EQ(daysOfRun(361), std::pair(240L, 362L));
    // With the pause, the plan repeats every 121 days from day 4: 246-366, then 367-487. On day
    // 362 four days are left, too few for an album, and the pause keeps the next run from
    // beginning early. So there is no run until day 367.
    Write(R"({"album": [{"firstDay": "2024-01-05", "days": 120, "pause": 1}]})");
    EXPECT_FALSE(LiveEvents(database).Find("album", (FirstDay + 362) * Millis::Day)) << "nor one of four days before a pause";
    EXPECT_EQ(daysOfRun(367), std::pair(367L, 487L));
}

// The days of two albums are changed on day 10, when players already have the first one.
TEST_F(EventCalendar, AlbumAfterChangeOfDays) {
    constexpr int64_t FirstDay = 19'723;  // 2024-01-01
    struct Album {
        int firstDay, days, pause;
    };
    auto describe = [&](std::string_view name, const Album& album) {
        // Negative days work too: -20 gives 2023-12-12.
        std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(FirstDay + album.firstDay))};
        auto firstDay =
            Compose(static_cast<int>(date.year()), '-', static_cast<unsigned>(date.month()), '-', static_cast<unsigned>(date.day()));
        return Compose(R"({"name": ")", name, R"(", "record": ")", name, R"(", "firstDay": ")", firstDay, R"(", "days": )", album.days,
                       R"(, "pause": )", album.pause, "}");
    };
    auto write = [&](const Album& snow, const Album& garden) {
        Write(Compose(R"({"album": [)", describe("snow", snow), ", ", describe("garden", garden), "]}"));
    };
    // Gives the record, which is the album's name, with the first day and the end of its run, or
    // an empty text if there is no run.
    auto findAlbum = [](Database& server, int64_t day) {
        auto run = LiveEvents(server).Find("album", (FirstDay + day) * Millis::Day);
        return run ? Compose(run->record.AsText(), ' ', run->start / Millis::Day - FirstDay, '-', run->end / Millis::Day - FirstDay) : "";
    };

    struct Case {
        const char* result;
        Album snow, garden;
        std::vector<std::pair<int64_t, std::string>> albums;
    };
    // In the second case snow is planned for days 40-70 and garden for 10-40. When the current
    // album ends on day 30, garden would have ten days left, so snow begins at once and lasts
    // until its planned end: 30-70. In the third case snow still has 20 days, 30-50, and garden,
    // planned for 30-90, follows on day 50.
    for (auto& [result, snow, garden, albums] : {
             Case{"the rest of the moved snow album is left out", {5, 30, 30}, {30, 30, 30}, {{29, "snow 0-30"}, {30, "garden 30-60"}}},
             {"garden would have only ten days left, so snow runs again",
              {-20, 30, 30},
              {10, 30, 30},
              {{29, "snow 0-30"}, {30, "snow 30-70"}, {70, "garden 70-100"}}},
             {"garden gets a later start than the last album, because the start is the id",
              {20, 30, 60},
              {30, 60, 30},
              {{30, "snow 30-50"}, {50, "garden 50-90"}}},
             {"the current album stays, then runs again as planned", {30, 30, 30}, {0, 30, 30}, {{11, "snow 0-30"}, {30, "snow 30-60"}}},
             {"an extension counts even if nobody logs in before the old end",
              {0, 40, 20},
              {30, 30, 30},
              {{35, "snow 0-40"}, {40, "garden 40-60"}}},
         }) {
        SCOPED_TRACE(result);
        // A new database for each case, so no run of the previous case is remembered. The calendar
        // comes from the file, so Write can load it with the fixture's database.
        Database server(":memory:");
        MessageFamily::MakeTables(server);
        write({0, 30, 30}, {30, 30, 30});
        // This lookup begins the first album before the calendar changes. Without it there would
        // be no run to protect.
        EXPECT_EQ(findAlbum(server, 10), "snow 0-30");
        write(snow, garden);
        // In the last case nobody asks between day 10 and day 35, after the old end on day 30. The
        // run must still get its new end, day 40.
        for (auto& [day, album] : albums)
            EXPECT_EQ(findAlbum(server, day), album);
    }
}

// A run is tied to its entry by name, not by its place in the list or its dates, and shows the
// record that the entry has now.
TEST_F(EventCalendar, RunKeepsItsEntryUntilThisIsRemoved) {
    constexpr int64_t Time = 19'730 * Millis::Day;  // 2024-01-08
    constexpr auto Cup = R"({"name": "cup", "record": "cup", "firstDay": "2024-01-01", "days": 50})";
    // Has the name of Cup but begins a day after `Time`. So the plan alone would give no run then,
    // and only the one already begun can show this record.
    constexpr auto GoldenCup = R"({"name": "cup", "record": "golden cup", "firstDay": "2024-01-09", "days": 50})";
    constexpr auto Jar = R"({"name": "jar", "record": "jar", "firstDay": "2025-01-01", "days": 2})";
    constexpr auto Race = R"({"name": "race", "record": "race", "firstDay": "2025-01-03", "days": 2})";
    constexpr auto Walk = R"({"name": "walk", "record": "walk", "firstDay": "2025-01-05", "days": 2})";
    struct Case {
        std::vector<const char*> entries;
        const char* run;
    };
    // Runs begun by the plan and by a command must behave alike.
    for (bool isStartedByCommand : {false, true}) {
        Database server(":memory:");
        MessageFamily::MakeTables(server);
        if (isStartedByCommand) {
            Write(Compose("{\"cup\": [", Jar, ", ", Cup, "]}"));
            // The run lasts from a minute before `Time` to 59 minutes after it, so it covers every
            // lookup below.
            LiveEvents(server).Change({"cup", /*minutes=*/60, "cup"}, Time - Millis::Minute);
        }
        // Each list replaces the previous one while the same run goes on.
        for (auto& [entries, run] : {Case{{Jar, Cup}, "cup"},
                                     {{Cup, Race}, "cup"},
                                     {{GoldenCup, Race}, "golden cup"},
                                     {{Race, Jar, GoldenCup}, "golden cup"},
                                     {{Race, Jar}, ""},
                                     {{Race, Jar, Walk}, ""}}) {
            std::string list;
            for (auto* entry : entries)
                list += Compose(list.empty() ? "" : ", ", entry);
            Write(Compose("{\"cup\": [", list, "]}"));
            auto found = LiveEvents(server).Find("cup", Time);
            EXPECT_EQ(found ? found->record.AsText() : "", run) << list << (isStartedByCommand ? ", started by a command" : "");
        }
    }
}

// Earlier versions of the server stored the index of the entry, but not its name. The first request adds the name, so the entry can be
// moved afterwards.
TEST_F(EventCalendar, RunOfEarlierVersionGoesOnWithItsEntry) {
    constexpr int64_t FirstDay = 19'723;  // 2024-01-01
    // The old table has to be there before MakeTables, as it is when a newer server opens an
    // existing database.
    database.Run(
        "CREATE TABLE liveEventRuns(name TEXT PRIMARY KEY, start INTEGER, end INTEGER, entry INTEGER, entries INTEGER, record TEXT) "
        "WITHOUT ROWID");
    // The run has entry 1 of 2 and lasts from day 5 to day 45, which fits neither planned album.
    // On day 20 the plan would give snow, so garden with these days can only come from this row.
    database.Query("INSERT INTO liveEventRuns VALUES('album', ?, ?, 1, 2, '\"garden\"')",
                   {(FirstDay + 5) * Millis::Day, (FirstDay + 45) * Millis::Day});
    MessageFamily::MakeTables(database);
    constexpr auto Snow = R"({"name": "snow", "record": "snow", "firstDay": "2024-01-01", "days": 30, "pause": 30})";
    constexpr auto Garden = R"({"name": "garden", "record": "garden", "firstDay": "2024-01-31", "days": 30, "pause": 30})";
    // In the first order garden is at index 1, as stored. In the second, snow is there, so the
    // index alone would give the wrong album.
    for (auto& albums : {Compose(Snow, ", ", Garden), Compose(Garden, ", ", Snow)}) {
        Write(Compose("{\"album\": [", albums, "]}"));
        auto run = LiveEvents(database).Find("album", (FirstDay + 20) * Millis::Day).value();
        EXPECT_EQ(run.record.AsText(), "garden");
        EXPECT_EQ(run.id / Millis::Day - FirstDay, 5);
        EXPECT_EQ(run.end / Millis::Day - FirstDay, 45);
    }
}

// A short trial begins right before a season.
TEST_F(EventCalendar, PlannedRunBeginsAfterOneStartedByCommand) {
    // 28 days after 2024-01-01, so the second planned season begins at this moment.
    constexpr int64_t Start = 19'751 * Millis::Day;  // 2024-01-29
    MessageFamily::MakeTables(database);
    Write(R"({"season": [{"firstDay": "2024-01-01", "days": 28}]})");
    LiveEvents events(database);
    // The trial lasts from five minutes before `Start` to five minutes after it, across the
    // planned beginning.
    events.Change({.name = "season", .minutes = 10}, Start - 5 * Millis::Minute);
    EXPECT_EQ(events.Find("season", Start)->end, Start + 5 * Millis::Minute);
    // The season begins when the trial ends and not at `Start`, but keeps its planned end, so it
    // is five minutes shorter than 28 days.
    auto season = events.Find("season", Start + Millis::Hour).value();
    EXPECT_EQ(season.start, Start + 5 * Millis::Minute);
    EXPECT_EQ(season.end, Start + 28 * Millis::Day);
}

// Both events are sent with the login, so a mistake in them would keep all players out.
TEST_F(EventCalendar, RefusesInvalidRecordsSentWithLogin) {
    // Without an earlier valid version of these events, a refused one is missing from the result
    // instead of keeping old days.
    Write("{}");
    for (auto* event : {"puzzleCollection", "threeWayOffer"}) {
        EXPECT_EQ(Write(Compose("{\"", event, R"(": [{"firstDay": "2024-01-01", "days": 3, "record": {"setings": {}}}]})")), "");
        EXPECT_NE(log.find("has no member \"setings\""), log.npos) << log;
    }
    // The member names are right here, but the value is not: five rows where a picture has four.
    // So values are checked as well as names.
    EXPECT_EQ(Write(R"({"puzzleCollection": [{"firstDay": "2024-01-01", "days": 3, "record": {"settings": {"setRows": 5}}}]})"), "");
    EXPECT_NE(log.find("A picture has 4 rows"), log.npos) << log;
}

// With an album, a gift only loses its "withoutAlbum" member. Without one, that member takes the
// place of the gift, and null removes the gift from its list. Both a gift in a member and gifts in
// a list are covered.
TEST(LiveEvents, GiveOtherGiftsOrNoneWithoutAnAlbum) {
    constexpr auto Prizes = R"({"first": {"kind": "pieces", "withoutAlbum": {"kind": "coins"}},
                                "all": [{"kind": "coins"}, {"kind": "pieces", "withoutAlbum": null}]})";
    for (auto [hasAlbum, chosen] : {std::pair(true, R"({"first":{"kind":"pieces"},"all":[{"kind":"coins"},{"kind":"pieces"}]})"),
                                    {false, R"({"first":{"kind":"coins"},"all":[{"kind":"coins"}]})"}}) {
        auto prizes = Json::Parse(Prizes);
        ReplaceAlbumGifts(prizes, hasAlbum);
        EXPECT_EQ(prizes.ToText(), chosen);
    }
}

TEST(LiveEvents, SecondAnswerForSameEventThrowsWithBothFileNames) {
    // If the first registration failed, the second could not show a conflict, so the test stops
    // here.
    ASSERT_TRUE(RegisterEventAnswer("fireflyJar", "Fireflies.cpp", [](RequestContext&) { return std::string(); }));
    try {
        RegisterEventAnswer("fireflyJar", "Moths.cpp", [](RequestContext&) { return std::string(); });
        // Reached only if the second registration doesn't throw.
        FAIL();
    } catch (const std::logic_error& error) {
        EXPECT_STREQ(error.what(), "answers about events: fireflyJar has one in Fireflies.cpp and one in Moths.cpp");
    }
}
