#include "Records/User/UserMessages.h"

#include "Server/Guilds/Guilds.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"

namespace {
UpdateUserDataResponse UpdateData(Question& question, const UpdateUserDataRequest& request) {
    CheckDocument(request.data);
    if (request.data.empty() || !Json::Parse(request.data).IsObject())
        throw Refusal{400};
    question.database.Ask("UPDATE players SET data = ? WHERE id = ?", {request.data, question.userId});
    // Levels that were won on other servers count, too. Store their number here, because reading all
    // documents for each ranking takes long.
    question.database.Ask(
        "UPDATE statistics SET points = max(points, (SELECT levels FROM savedLevels WHERE userId = ?1)) WHERE userId = ?1",
        {question.userId});
    return {.success = true};
}

SuccessResponse UpdateProfile(Question& question, const UpdateUserProfileRequest& request) {
    question.database.Ask("UPDATE players SET imgId = ?, frameId = ?, badgeId = ? WHERE id = ?",
                          {request.imgId, request.frameId, request.badgeId, question.userId});
    return {};
}

SuccessResponse UpdateUsername(Question& question, const UpdateUsernameRequest& request) {
    auto& name = request.newUsername;
    if (name.empty() || name.wasCleaned)
        throw Refusal{400};
    question.database.Ask("UPDATE players SET username = ? WHERE id = ?", {name, question.userId});
    return {};
}

void DescribeGuildLife(Question& question, GetFullProfileResponse& profile) {
    Guilds(question).ShowGuildOf(profile.user);
    for (auto& row : question.database.Ask("SELECT made, received, shards FROM helps WHERE userId = ?", {profile.user.id})) {
        profile.stats.helpsMade += static_cast<int32_t>(row["made"].AsInteger());
        profile.stats.helpsReceived += static_cast<int32_t>(row["received"].AsInteger());
        profile.stats.tokensDonated += static_cast<int32_t>(row["shards"].AsInteger());
    }
}

GetFullProfileResponse GetFull(Question& question, const GetFullProfileRequest& request) {
    if (Population::IsInvented(request.userId)) {
        auto profile = Population::Instance().FindProfile(request.userId, question.now);
        if (!profile)
            throw Refusal{404};
        DescribeGuildLife(question, *profile);
        return std::move(*profile);
    }
    auto rows = question.database.Ask(
        "SELECT registered, points, max(points, coalesce(wins, 0)) AS wins, coalesce(firstWins, 0) AS firstWins,"
        "coalesce(longestStreak, 0) AS longestStreak, coalesce(savedCards, 0) AS savedCards FROM standings WHERE id = ?",
        {request.userId});
    if (rows.empty())
        throw Refusal{404};
    GetFullProfileResponse response;
    response.user = request.userId == question.userId ? DescribeOwnUser(question) : DescribeUser(question, request.userId);
    FromJson(rows[0], response.stats);
    DescribeGuildLife(question, response);
    DescribeCompletions(question.database, request.userId, response.stats);
    response.registrationTimestamp = rows[0]["registered"].AsInteger();
    response.userJourneyLevel = rows[0]["points"].AsInteger() + 1;  // the next level to play
    DescribeLeagues(question, response);
    return response;
}

UpdateUserTokenResponse UpdateToken(Question& question, const UpdateUserTokenRequest& request) {
    question.database.Ask("UPDATE players SET pushToken = ? WHERE id = ?", {request.token, question.userId});
    return {.success = true};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS players("
    "id INTEGER PRIMARY KEY AUTOINCREMENT, username TEXT, data TEXT, registered INTEGER, lastLogin INTEGER DEFAULT 0,"
    "imgId INTEGER DEFAULT 0, frameId INTEGER DEFAULT 0, badgeId INTEGER DEFAULT 0,"
    "battlePassEndTimestamp INTEGER DEFAULT 0, pushToken TEXT);",
    {MayRunTwice<&UpdateData>(), MayRunTwice<&UpdateProfile>(), MayRunTwice<&UpdateUsername>(), MayRunTwice<&GetFull>(),
     MayRunTwice<&UpdateToken>()});
}  // namespace

void CheckDocument(std::string_view document) {
    constexpr size_t Largest = 4 << 20;  // ten times as large as the document of a player after years
    if (document.size() > Largest)
        throw Refusal{413};
}

// Also finds players who appeared while the server's clock was ahead.
static LeaderboardUser FindInvented(const Question& question, int64_t userId) {
    return Population::Instance().Find(userId, std::max(question.now, Population::Came(userId))).value();
}

int32_t CountWonLevels(Question& question, int64_t userId) {
    if (Population::IsInvented(userId))
        return FindInvented(question, userId).points;
    return static_cast<int32_t>(question.database.AskOne("SELECT points FROM standings WHERE id = ?", {userId})["points"].AsInteger());
}

// The database columns and the names of the services are the names of the record's members.
User DescribeUser(Question& question, int64_t userId) {
    if (Population::IsInvented(userId)) {
        auto user = FindInvented(question, userId).userMsg;
        user.myGuild.reset();
        return user;
    }
    auto members = question.database.AskOne(
        "SELECT id, username, battlePassEndTimestamp, imgId, frameId, badgeId FROM players WHERE id = ?", {userId});
    User user;
    FromJson(members, user);
    return user;
}

User DescribeOwnUser(Question& question) {
    auto user = DescribeUser(question, question.userId);
    auto accounts = Json::Object();
    for (auto& link : question.database.Ask("SELECT service, account FROM signIns WHERE userId = ?", {question.userId}))
        accounts.Set(link["service"].AsText(), link["account"]);
    FromJson(accounts, user);
    return user;
}
