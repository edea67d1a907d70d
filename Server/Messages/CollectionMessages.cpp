#include "Records/Collection/CollectionMessages.h"

#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"
#include "Utility/Time/Millis.h"

namespace {
void AddCompletions(RequestContext& context, int64_t sets, int64_t albums) {
    context.database.Query(
        "INSERT INTO completions(userId, sets, albums) VALUES(?, ?, ?) ON CONFLICT(userId) "
        "DO UPDATE SET sets = sets + excluded.sets, albums = albums + excluded.albums",
        {context.userId, sets, albums});
}

SuccessResponse CompleteSets(RequestContext& context, const SetCompletedRequest& request) {
    constexpr size_t MaxSets = 100;
    if (request.setIds.empty() || request.setIds.size() > MaxSets)
        throw HttpError{400};
    AddCompletions(context, static_cast<int64_t>(request.setIds.size()), 0);
    return {};
}

SuccessResponse CompleteAlbum(RequestContext& context, const AlbumCompletedRequest&) {
    AddCompletions(context, 0, 1);
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS completions(userId INTEGER PRIMARY KEY, sets INTEGER, albums INTEGER) WITHOUT ROWID;",
    {CountsOnce<&CompleteSets>(), CountsOnce<&CompleteAlbum>()});

// The game ignores an album that players couldn't complete. So refuses it already when events.json is read.
void CheckAlbum(const Json& record) {
    PuzzleCollectionMsg album;
    FromJson(record, album, {.refuseUnknown = true});
    album.settings.endTimestamp = 1;  // the server adds the real end to each answer
    auto fault = album.settings.ValidateSettings();
    if (!fault.empty())
        throw JsonError(fault);
}
const bool isAlbumChecked = RegisterEventRecord("puzzleCollection", &CheckAlbum);
}  // namespace

void DescribeCompletions(Database& database, int64_t userId, UserStatMsg& stats) {
    for (auto& row : database.Query("SELECT sets, albums FROM completions WHERE userId = ?", {userId})) {
        stats.setsCompleted = static_cast<int32_t>(row["sets"].AsInteger());
        stats.albumsCompleted = static_cast<int32_t>(row["albums"].AsInteger());
    }
}

std::optional<PuzzleCollectionMsg> DescribeCollection(RequestContext& context) {
    auto run = LiveEvents(context.database).Find("puzzleCollection", context.now);
    if (!run || !run->IsVisible())
        return std::nullopt;

    PuzzleCollectionMsg album;
    FromJson(run->record, album, {.refuseUnknown = true});
    album.id = static_cast<int32_t>(run->id / Millis::Minute);  // the minute in which the album began
    album.settings.endTimestamp = run->end;
    return album;
}
