#pragma once

#include "Records/User/UserMessages.h"

// These requests report completed pictures and albums, which the server counts for the players' profiles.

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
