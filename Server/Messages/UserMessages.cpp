#include "Server/Messages/Users.h"

namespace {
Json UpdateData(Question& question) {
    auto data = question.Text("data");
    if (data.empty() || !Json::Parse(data).IsObject())
        throw Refusal{400};
    question.database.Ask("UPDATE players SET data = ? WHERE id = ?", {data, question.userId});
    return Success();
}

Json UpdateProfile(Question& question) {
    question.database.Ask("UPDATE players SET imgId = ?, frameId = ?, badgeId = ? WHERE id = ?",
                          {question.Integer("imgId"), question.Integer("frameId"), question.Integer("badgeId"), question.userId});
    return Success();
}

Json UpdateUsername(Question& question) {
    auto name = question.Text("newUsername");
    if (name.empty() || name.size() > 200)
        throw Refusal{400};
    question.database.Ask("UPDATE players SET username = ? WHERE id = ?", {name, question.userId});
    return Success();
}

// Where the player stands is read from the document itself.
int64_t CountWonLevels(const std::string& data) {
    if (data.empty())
        return 0;
    auto document = Json::Parse(data);
    auto* progression = document.Find("ProgressionData");
    auto* won = progression ? progression->Find("wonLevel") : nullptr;
    return won && won->IsNumber() ? won->AsInteger() : 0;
}

Json GetFull(Question& question) {
    auto userId = question.Integer("userId");
    auto rows = question.database.Ask("SELECT registered, data FROM players WHERE id = ?", {userId});
    if (rows.empty())
        throw Refusal{404};
    auto response = Json::Object();
    response.Set("user", DescribeUser(question.database, userId));
    response.Set("stats", Json::Object());
    response.Set("registrationTimestamp", rows[0]["registered"]);
    response.Set("userJourneyLevel", CountWonLevels(rows[0]["data"].AsText()));
    return response;
}

Json UpdateToken(Question& question) {
    question.database.Ask("UPDATE players SET pushToken = ? WHERE id = ?", {question.Text("token"), question.userId});
    return Success();
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS players("
    "id INTEGER PRIMARY KEY AUTOINCREMENT, username TEXT, data TEXT, registered INTEGER, lastLogin INTEGER DEFAULT 0,"
    "imgId INTEGER DEFAULT 0, frameId INTEGER DEFAULT 0, badgeId INTEGER DEFAULT 0,"
    "battlePassEndTimestamp INTEGER DEFAULT 0, pushToken TEXT);",
    {{"/user/update_data", &UpdateData, true},
     {"/user/update_profile", &UpdateProfile, true},
     {"/user/update_username", &UpdateUsername, true},
     {"/user/get_full", &GetFull, true},
     {"/user/update_token", &UpdateToken, true}});
}  // namespace

Json DescribeUser(Database& database, int64_t userId) {
    auto user = database.AskOne("SELECT id, username, battlePassEndTimestamp, imgId, frameId, badgeId FROM players WHERE id = ?", {userId});
    for (auto& link : database.Ask("SELECT service, account FROM signIns WHERE userId = ?", {userId}))
        user.Set(link["service"].AsText(), link["account"]);
    return user;
}

Json DescribeClock(const Question& question) {
    auto clock = Json::Object();
    clock.Set("currentTime", question.now);
    return clock;
}

Json Success() {
    auto response = Json::Object();
    response.Set("success", true);
    return response;
}
