#include "Records/User/UserMessages.h"
#include "Server/Messages.h"

namespace {
// An account at another service. `service` is the name of the member of User that contains the account's id.
struct Account {
    const char* service;
    const std::string& id;
};
Account AccountOf(const FacebookLoginRequest& request) { return {"facebookId", request.facebookId}; }
Account AccountOf(const FacebookLogoutRequest& request) { return {"facebookId", request.facebookId}; }
Account AccountOf(const GoogleSignInRequest& request) { return {"googleUserId", request.googleUserId}; }
Account AccountOf(const GoogleSignOutRequest& request) { return {"googleUserId", request.googleUserId}; }
Account AccountOf(const AppleSignInRequest& request) { return {"appleUserId", request.appleUserId}; }
Account AccountOf(const AppleSignOutRequest& request) { return {"appleUserId", request.appleUserId}; }

// Links the player to an account at another service. If the account already belongs to another player, returns that player's id, and
// changes nothing.
template <class Request>
SignInResponse SignIn(RequestContext& context, const Request& request) {
    auto [service, id] = AccountOf(request);
    if (id.empty())
        throw HttpError{400};

    auto owners = context.database.Query("SELECT userId FROM signIns WHERE service = ? AND account = ?", {service, id});
    int64_t ownerId = owners.empty() ? 0 : owners[0]["userId"].AsInteger();
    if (!owners.empty() && ownerId != context.userId)
        return {SignInResponse::BelongsToAnother, ownerId};

    context.database.Query("DELETE FROM signIns WHERE service = ? AND userId = ?", {service, context.userId});
    context.database.Query("INSERT INTO signIns(service, account, userId) VALUES(?, ?, ?)", {service, id, context.userId});
    return {SignInResponse::Linked};
}

template <class Request>
SuccessResponse SignOut(RequestContext& context, const Request& request) {
    auto [service, id] = AccountOf(request);
    context.database.Query("DELETE FROM signIns WHERE service = ? AND account = ? AND userId = ?", {service, id, context.userId});
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS signIns(service TEXT, account TEXT, userId INTEGER, PRIMARY KEY(service, account));",
    {MayRunTwice<&SignIn<FacebookLoginRequest>>(), MayRunTwice<&SignOut<FacebookLogoutRequest>>(),
     MayRunTwice<&SignIn<GoogleSignInRequest>>(), MayRunTwice<&SignOut<GoogleSignOutRequest>>(), MayRunTwice<&SignIn<AppleSignInRequest>>(),
     MayRunTwice<&SignOut<AppleSignOutRequest>>()});
}  // namespace
