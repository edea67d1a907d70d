#pragma once

#include "Records/LiveEvents/LiveEventSync.h"
#include "Server/LiveEvents.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/FunctionRef.h"

#include <string>

// Returns an answer in which these events run until `end`, with the settings that findRecord returns. Offers are events, too, but the
// server sends them in an object of their own.
inline LiveEventSyncResponse BuildSyncResponse(const std::vector<std::string>& events, int64_t end,
                                               FunctionRef<Json(const std::string&)> findRecord) {
    auto response = Json::Object(), offers = Json::Object();
    for (auto& name : events) {
        auto record = findRecord(name);
        record.Set("endTimestamp", end);
        bool isOffer = name == "onePlusOneOffer" || name == "threeWayOffer";
        if (isOffer) {
            offers.Set(name, std::move(record));
        } else {
            record.Set("id", end);
            response.Set(name, std::move(record));
        }
    }
    response.Set("offersMsg", std::move(offers));
    return {std::move(response)};
}

// Returns the server's answer about live events, as if the given events were running until `end`. Their settings come from
// tests/Events/<event>.json, so that changes of the real settings don't affect tests.
inline LiveEventSyncResponse MakeSyncResponse(const std::vector<std::string>& events, int64_t end) {
    return BuildSyncResponse(events, end,
                             [](auto& name) { return Json::Parse(FileUtils::ReadFromFile("tests/Events", name + ".json").value()); });
}

// Like MakeSyncResponse(), but with the real settings, as the local server sends them to a player without an album. If the server's
// calendar contains an event several times, `entry` is the index of the one to use.
inline LiveEventSyncResponse MakeRealSyncResponse(const std::vector<std::string>& events, int64_t end, size_t entry = 0) {
    Database database(":memory:");
    LiveEvents liveEvents(database);
    return BuildSyncResponse(events, end, [&](auto& name) {
        auto record = liveEvents.Calendar().at(name).at(entry).record;
        ReplaceAlbumGifts(record, /*hasAlbum=*/false);
        return record;
    });
}
