#pragma once

#include "Records/LiveEvents/LiveEventSync.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Resources.h"

#include <string>

// Players of tests have no album, so they don't get what comes besides in pieces.
inline void LeaveOutPieces(Json& record) {
    std::erase_if(record.Items(), [](auto& gift) {
        auto* other = gift.Find("withoutAlbum");
        return other && other->IsNull();
    });
    for (auto& item : record.Items())
        LeaveOutPieces(item);
}

// What players hear while these events run, with the records that the local server sends; of several in its calendar the first.
inline LiveEventSyncResponse NewsOf(const std::vector<std::string>& events, int64_t end, size_t entry = 0) {
    auto calendar = Json::Parse(FileUtils::ReadFromFile(Resources::Folder() + "/Server", "events.json").value());
    auto news = Json::Object(), offers = Json::Object();
    for (auto& name : events) {
        auto record = calendar[name].Items().at(entry)["record"];
        LeaveOutPieces(record);
        record.Set("endTimestamp", end);
        bool isOffer = name == "onePlusOneOffer" || name == "threeWayOffer";
        if (!isOffer)
            record.Set("id", end);
        (isOffer ? offers : news).Set(name, std::move(record));
    }
    news.Set("offersMsg", std::move(offers));
    return {std::move(news)};
}
