#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

// Requests about the player's account and about other players.

struct SuccessResponse {
    bool success = true;
    RECORD(SuccessResponse, success)
};

struct UpdateUserDataResponse {
    bool success = false;  // false by default: another web page might answer the request, and only the game server sends true
    RECORD(UpdateUserDataResponse, success)
};

struct UpdateUserDataRequest : BaseServerRequest<UpdateUserDataRequest, UpdateUserDataResponse> {
    static constexpr std::string_view Url = "/user/update_data";
    std::string data;  // the whole saved document
    std::optional<std::string> username;
    RECORD(UpdateUserDataRequest, data, username)
};

struct UpdateUserTokenResponse {
    bool success = false;
    RECORD(UpdateUserTokenResponse, success)
};

// Sends the device's token for push messages.
struct UpdateUserTokenRequest : BaseServerRequest<UpdateUserTokenRequest, UpdateUserTokenResponse> {
    static constexpr std::string_view Url = "/user/update_token";
    std::string token;
    RECORD(UpdateUserTokenRequest, token)
};

struct UpdateUserProfileRequest : BaseServerRequest<UpdateUserProfileRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/user/update_profile";
    // Uses the types of User, because the server sends these values to other players in a User. So a value that doesn't fit is refused here
    // already.
    decltype(User::imgId) imgId = 0;
    decltype(User::frameId) frameId = 0, badgeId = 0;
    RECORD(UpdateUserProfileRequest, imgId, frameId, badgeId)
};

struct UpdateUsernameRequest : BaseServerRequest<UpdateUsernameRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/user/update_username";
    decltype(User::username) newUsername;
    RECORD(UpdateUsernameRequest, newUsername)
};

struct GetFullProfileResponse {
    User user;
    UserStatMsg stats;
    int64_t registrationTimestamp = 0, userJourneyLevel = 0;
    std::optional<LeaderboardUser> gardenLeagueUser;  // empty if the player is in no league
    RECORD(GetFullProfileResponse, user, stats, registrationTimestamp, userJourneyLevel, gardenLeagueUser)
};

struct GetFullProfileRequest : BaseServerRequest<GetFullProfileRequest, GetFullProfileResponse> {
    static constexpr std::string_view Url = "/user/get_full";
    int64_t userId = 0;
    RECORD(GetFullProfileRequest, userId)
};

// The response to a sign-in with Facebook, Google or Apple.
struct SignInResponse {
    static constexpr int32_t BelongsToAnother = 1, Linked = 2;
    int32_t status = 0;
    int64_t oldUserId = 0;  // the player to whom the account belongs
    RECORD(SignInResponse, status, oldUserId)
};

struct FacebookLoginRequest : BaseServerRequest<FacebookLoginRequest, SignInResponse> {
    static constexpr std::string_view Url = "/user/facebook/sign";
    std::string facebookId;
    RECORD(FacebookLoginRequest, facebookId)
};

struct FacebookLogoutRequest : BaseServerRequest<FacebookLogoutRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/user/facebook/sign_out";
    std::string facebookId;
    RECORD(FacebookLogoutRequest, facebookId)
};

struct GoogleSignInRequest : BaseServerRequest<GoogleSignInRequest, SignInResponse> {
    static constexpr std::string_view Url = "/user/google/sign";
    std::string googleUserId;
    RECORD(GoogleSignInRequest, googleUserId)
};

struct GoogleSignOutRequest : BaseServerRequest<GoogleSignOutRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/user/google/sign_out";
    std::string googleUserId;
    RECORD(GoogleSignOutRequest, googleUserId)
};

struct AppleSignInRequest : BaseServerRequest<AppleSignInRequest, SignInResponse> {
    static constexpr std::string_view Url = "/user/apple/sign";
    std::string appleUserId;
    RECORD(AppleSignInRequest, appleUserId)
};

struct AppleSignOutRequest : BaseServerRequest<AppleSignOutRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/user/apple/sign_out";
    std::string appleUserId;
    RECORD(AppleSignOutRequest, appleUserId)
};
