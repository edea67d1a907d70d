#pragma once

#include "Records/User/UserMessages.h"

// The server counts for the profiles what a player has completed.

struct SetCompletedRequest : BaseServerRequest<SetCompletedRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/collection/set_completed";
    std::string themeKey;
    std::vector<int32_t> setIds;
    RECORD(SetCompletedRequest, themeKey, setIds)
};

struct AlbumCompletedRequest : BaseServerRequest<AlbumCompletedRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/collection/album_completed";
    std::string themeKey;
    RECORD(AlbumCompletedRequest, themeKey)
};
