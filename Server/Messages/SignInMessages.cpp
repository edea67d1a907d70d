#include "Server/Messages/Users.h"

namespace {
enum class SignInStatus : int32_t { BelongsToAnother = 1, Linked = 2 };

// `service` is the member that names the outside account: "facebookId".
Json SignIn(Question& question, const char* service) {
    auto account = question.Text(service);
    if (account.empty())
        throw Refusal{400};
    auto owners = question.database.Ask("SELECT userId FROM signIns WHERE service = ? AND account = ?", {service, account});
    auto response = Json::Object();
    if (!owners.empty() && owners[0]["userId"].AsInteger() != question.userId) {
        response.Set("status", static_cast<int>(SignInStatus::BelongsToAnother));
        response.Set("oldUserId", owners[0]["userId"]);
        return response;
    }
    question.database.Ask("DELETE FROM signIns WHERE service = ? AND userId = ?", {service, question.userId});
    question.database.Ask("INSERT INTO signIns VALUES(?, ?, ?)", {service, account, question.userId});
    response.Set("status", static_cast<int>(SignInStatus::Linked));
    return response;
}

Json SignOut(Question& question, const char* service) {
    question.database.Ask("DELETE FROM signIns WHERE service = ? AND account = ? AND userId = ?",
                          {service, question.Text(service), question.userId});
    return Success();
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS signIns(service TEXT, account TEXT, userId INTEGER, PRIMARY KEY(service, account));",
    {{"/user/facebook/sign", [](Question& question) { return SignIn(question, "facebookId"); }, true},
     {"/user/facebook/sign_out", [](Question& question) { return SignOut(question, "facebookId"); }, true},
     {"/user/google/sign", [](Question& question) { return SignIn(question, "googleUserId"); }, true},
     {"/user/google/sign_out", [](Question& question) { return SignOut(question, "googleUserId"); }, true},
     {"/user/apple/sign", [](Question& question) { return SignIn(question, "appleUserId"); }, true},
     {"/user/apple/sign_out", [](Question& question) { return SignOut(question, "appleUserId"); }, true}});
}  // namespace
