#include "Server/PlayerKeys.h"

#include "Records/Login/LoginMessages.h"
#include "Records/Login/LoginProof.h"
#include "Server/Messages.h"
#include "Utility/Guard.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"
#include "Utility/SigningKey.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/Millis.h"

#include <algorithm>

namespace {
// If a game is older than its key, the player's other devices have keys of their own. They may join within this time.
constexpr int64_t TimeToJoin = 180 * Millis::Day;

struct SavedHistory {
    struct Info {
        std::vector<SessionMark> sessions;
        RECORD(Info, sessions)
    };
    Info SaveInfo;
    RECORD(SavedHistory, SaveInfo)
};

std::vector<SessionMark> ReadSessions(const std::string& document) {
    SavedHistory saved;
    if (!document.empty())
        Guard("the history of a saved game", [&] { saved = FromJson<SavedHistory>(document); });
    return saved.SaveInfo.sessions;
}

enum class Origin { Same, Other, Unknown };

// Compares the game of the device with the one that the server has for the player. Their last common session may have gone on after the last
// upload, so the numbers of its changes only agree if it was over by then. With isExact, these numbers must agree, too: the ids of sessions
// alone could be guessed.
Origin CompareGames(RequestContext& context, int64_t userId, const std::vector<SessionMark>& own, bool isExact) {
    auto sessions = ReadSessions(context.database.AskOne("SELECT data FROM players WHERE id = ?", {userId})["data"].AsText());
    constexpr size_t MostSessions = 50;  // a saved game has no more
    if (sessions.empty() || own.empty() || std::max(sessions.size(), own.size()) > MostSessions)
        return Origin::Unknown;
    auto isCommon = [=](auto& mine, auto& theirs) {
        return mine.session == theirs.session && (!isExact || mine.number == theirs.number);
    };
    return std::ranges::find_first_of(sessions, own, isCommon) != sessions.end() ? Origin::Same : Origin::Other;
}

const MessageFamily tables(
    "CREATE TABLE IF NOT EXISTS playerKeys(key TEXT, userId INTEGER, joinUntil INTEGER, PRIMARY KEY(userId, key)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS playersOfKey ON playerKeys(key);",
    {});
}  // namespace

const std::string& LoginChallenge::Current() {
    constexpr double Seconds = 300;
    double now = DeviceClock::SecondsSinceStart();
    if (now >= _end) {
        _current = MakeSecret();
        _end = now + Seconds;
    }
    return _current;
}

bool LoginChallenge::IsSigned(const IncomingRequest& login, std::string_view publicHost) {
    auto signature = login.Header(LoginProof::SignatureHeader);
    auto host = signature.substr(0, signature.find(' '));
    signature.remove_prefix(std::min(host.size() + 1, signature.size()));
    // Only players on this machine use a local address. For all others, nginx adds X-Forwarded-Host.
    bool isLocal = EqualsAnyCase(host, login.Header("Host")) && login.Header("X-Forwarded-Host").empty();
    if (!host.empty() && !isLocal && !EqualsAnyCase(host, publicHost)) {
        LogWarning(Compose("local server: refused a login at ", host.substr(0, 100), ". If this is its own name, start it with this name"));
        return false;
    }
    return SigningKey::IsSignedBy(login.Header(LoginProof::KeyHeader), LoginProof::TextToSign(host, Current()), signature);
}

bool PlayerKeys::IsPlayersDevice(RequestContext& context, int64_t userId, const LoginRequest& request) {
    auto& key = context.playerKey;
    auto keys = context.database.Ask("SELECT key, joinUntil FROM playerKeys WHERE userId = ?", {userId});
    if (std::ranges::any_of(keys, [&](auto& row) { return row["key"].AsText() == key; }))
        return true;
    if (key.empty())
        return keys.empty();
    bool isFirst = keys.empty();
    if (!isFirst && std::ranges::none_of(keys, [&](auto& row) { return row["joinUntil"].AsInteger() > context.now; }))
        return false;
    auto origin = CompareGames(context, userId, request.sessions, !isFirst);
    if (origin == Origin::Same)
        Add(context, userId, true);
    return origin == Origin::Same || (origin == Origin::Unknown && isFirst);
}

bool PlayerKeys::IsPlayersGame(RequestContext& context, int64_t userId, const LoginRequest& request) {
    return CompareGames(context, userId, ReadSessions(request.data.value_or("")), false) == Origin::Same;
}

void PlayerKeys::Add(RequestContext& context, int64_t userId, bool mayOthersJoin) {
    if (!context.playerKey.empty())
        context.database.Ask("INSERT OR REPLACE INTO playerKeys VALUES(?, ?, ?)",
                             {context.playerKey, userId, mayOthersJoin ? context.now + TimeToJoin : 0});
}

int64_t PlayerKeys::FindPlayer(RequestContext& context, const LoginRequest& request) {
    for (auto& row : context.database.Ask("SELECT id FROM players JOIN playerKeys ON userId = id WHERE key = ? ORDER BY lastLogin DESC",
                                          {context.playerKey})) {
        auto origin = CompareGames(context, row["id"].AsInteger(), request.sessions, false);
        if (origin == Origin::Same || (origin == Origin::Unknown && !request.data))
            return row["id"].AsInteger();
    }
    return 0;
}
