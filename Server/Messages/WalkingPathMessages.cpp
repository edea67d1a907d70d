#include "Records/Competitions/WalkingPathMessages.h"

#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"

#include <algorithm>

namespace {
constexpr const char* Event = "walkingPath";

// Reads a player's run of Across the Pond from the database. The other players aren't stored, but calculated from the id and the start of
// the run. A finished run doesn't need them, because the game only shows them during the run.
WalkingPath ReadRun(const Json& row) {
    WalkingPath run;
    FromJson(row, run);
    run.won = row["hasWon"].AsInteger() != 0;
    run.settings = FromJson<WalkingPathSettings>(row["about"].AsText());
    bool isFinished = run.finishTimestamp > 0;
    if (isFinished)
        return run;

    auto& people = Population::Instance();
    auto opponentCount = static_cast<size_t>(std::max(0, run.settings.totalPlayers - 1));
    auto wonLevels = static_cast<int32_t>(row["wonLevels"].AsInteger());
    for (int64_t id : people.FindPlayersNearLevel(wonLevels, opponentCount, static_cast<uint64_t>(run.id), run.startTimestamp)) {
        auto player = people.Find(id, run.startTimestamp);
        if (!player)
            continue;
        player->userMsg.myGuild.reset();  // the game saves all users with the run, so leave out their guilds
        run.users.push_back(std::move(player->userMsg));
    }
    return run;
}

std::optional<WalkingPath> FindLastRun(RequestContext& context) {
    auto rows = context.database.Query("SELECT * FROM walkingPaths WHERE userId = ? ORDER BY id DESC LIMIT 1", {context.userId});
    return rows.empty() ? std::nullopt : std::optional(ReadRun(rows[0]));
}

// Returns the current run, which may go on after the event. Otherwise returns the settings for a new run and the result of the last one,
// or nothing if there is no event now.
std::optional<WalkingPath> Describe(RequestContext& context) {
    auto last = FindLastRun(context);
    if (last && last->finishTimestamp == 0)
        return last;

    auto event = LiveEvents(context.database).Find(Event, context.now);
    if (!event || !event->IsVisible())
        return std::nullopt;

    ReplaceAlbumGifts(event->record, context.hasAlbum);
    auto path = last.value_or(WalkingPath());
    path.settings = {};
    FromJson(event->record, path.settings, {.refuseUnknown = true});
    return path;
}

// The game only asks for a new run if the last run is over. So end the last run here, in case the request that should have ended it got
// lost.
StartWalkingPathEventResponse Start(RequestContext& context, const StartWalkingPathEventRequest&) {
    auto& database = context.database;
    database.Query("UPDATE walkingPaths SET finishTimestamp = ?2 WHERE userId = ?1 AND finishTimestamp = 0", {context.userId, context.now});
    auto path = Describe(context);
    if (!path)
        return {};

    // Never use an id twice, even if the server has lost its database: the game remembers the id of the last run.
    int64_t id = std::max(context.now, 1 + database.QueryOne("SELECT coalesce(max(id), 0) AS id FROM walkingPaths")["id"].AsInteger());
    database.Query(
        "INSERT INTO walkingPaths(id, userId, startTimestamp, finishTimestamp, hasWon, wonLevels, about) VALUES(?, ?, ?, 0, 0, ?, ?)",
        {id, context.userId, context.now, CountWonLevels(context, context.userId), ToJson(path->settings)});
    return {FindLastRun(context)};
}

// Ends a run, and stores whether the player has won. If the request is repeated, the run keeps its first end.
FinishWalkingPathEventResponse Finish(RequestContext& context, const FinishWalkingPathEventRequest& request) {
    auto rows = context.database.Query(
        "UPDATE walkingPaths SET finishTimestamp = iif(finishTimestamp > 0, finishTimestamp, ?3), hasWon = hasWon OR ?4 "
        "WHERE id = ?1 AND userId = ?2 RETURNING id",
        {request.eventId, context.userId, context.now, request.won});
    return {!rows.empty()};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS walkingPaths("
    "id INTEGER PRIMARY KEY, userId INTEGER, startTimestamp INTEGER, finishTimestamp INTEGER, hasWon INTEGER, wonLevels INTEGER, about "
    "TEXT);"
    "CREATE INDEX IF NOT EXISTS walkingPathsByUser ON walkingPaths(userId);",
    {CountsEachTime<&Start>(), MayRunTwice<&Finish>()});
EVENT_ANSWER(walkingPath, Describe)
EVENT_RECORD(walkingPath, WalkingPathSettings)
}  // namespace
