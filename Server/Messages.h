#pragma once

#include "Server/Database.h"
#include "Utility/Json.h"

#include <vector>

class GameServer;

// One message from a player, as its family sees it.
struct Question {
    GameServer& server;
    Database& database;
    const Json& request;
    int64_t now = 0;     // milliseconds since 1970 on the server's clock
    int64_t userId = 0;  // who asks; "/login" says it

    // Members that may be missing or null.
    int64_t Integer(std::string_view name) const;
    std::string Text(std::string_view name) const;
    bool Flag(std::string_view name) const;
};

// The player's request makes no sense: answered with this status.
struct Refusal {
    int status = 400;
};

struct MessageKind {
    std::string_view path;
    Json (*answer)(Question& question);
    // Most messages come twice when an answer gets lost, and count once. What sets a state as a whole simply sets it again.
    bool mayRunTwice = false;
};

// What belongs together: its paths and its tables. A family is a file in Server/Messages with one of these in it.
class MessageFamily {
public:
    MessageFamily(const char* tables, std::vector<MessageKind> kinds);

    static const MessageKind* Find(std::string_view path);
    static void MakeTables(Database& database);

private:
    const char* _tables;
    std::vector<MessageKind> _kinds;
};
