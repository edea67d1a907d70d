#include "Server/Bundles.h"
#include "Server/Messages.h"
#include "Server/Messages/Users.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

namespace {
// A player is known by the id alone. One that this server has never seen keeps it: its own file may have been lost. Ids near
// the end of their range would leave none for new players.
bool Register(Question& question) {
    constexpr int64_t LargestId = int64_t{1} << 53;
    question.userId = question.Integer("userId");
    if (question.userId < 0 || question.userId > LargestId)
        throw Refusal{400};
    bool isNew = question.userId == 0;
    if (!isNew && !question.database.Ask("SELECT id FROM players WHERE id = ?", {question.userId}).empty())
        return false;
    question.database.Ask("INSERT INTO players(id, username, data, registered) VALUES(?, ?, ?, ?)",
                          {isNew ? Json() : Json(question.userId), question.Text("username"), question.Text("data"), question.now});
    question.userId = question.database.LastId();
    question.database.Ask("UPDATE players SET username = 'Player' || id WHERE id = ? AND username = ''", {question.userId});
    return isNew;
}

Json& Child(Json& parent, std::string_view name) {
    for (auto& item : parent.Items())
        if (item.Name() == name)
            return item;
    return parent.Set(name, Json::Object());
}

Json Login(Question& question) {
    bool justRegistered = Register(question);
    auto times = question.database.AskOne("SELECT registered, lastLogin FROM players WHERE id = ?", {question.userId});
    question.database.Ask("UPDATE players SET lastLogin = ? WHERE id = ?", {question.now, question.userId});

    auto response = Json::Parse(FileUtils::ReadFromFile(Resources::Folder() + "/Server", "login.json").value_or("{}"));
    auto user = DescribeUser(question.database, question.userId);
    if (question.Flag("packUserData"))
        user.Set("data", question.database.AskOne("SELECT data FROM players WHERE id = ?", {question.userId})["data"]);
    response.Set("user", std::move(user));
    response.Set("status", "ok");
    response.Set("registrationTimestamp", times["registered"]);
    response.Set("lastLoginTimestamp", times["lastLogin"]);
    response.Set("justRegistered", justRegistered);
    response.Set("serverClock", DescribeClock(question));
    response.Set("pendingRewards", DescribePendingRewards(question));
    Child(response, "dynSett").Set("ldVer", Bundles::Version());
    if (auto* device = question.request.Find("loginInfo"))
        if (auto* platform = device->Find("platform"); platform && platform->IsText()) {
            auto platforms = Json::Array();
            platforms.Add(*platform);
            Child(response, "dailyCoins").Set("enabledPlatforms", std::move(platforms));
        }
    return response;
}

Json SyncLiveEvents(Question& question) {
    auto response = Json::Object();
    response.Set("serverClock", DescribeClock(question));
    return response;
}

const MessageFamily messages("", {{"/login", &Login}, {"/live_events/sync", &SyncLiveEvents, true}});
}  // namespace
