#pragma once

#include "Records/Login/LoginMessages.h"
#include "Server/GameServer.h"
#include "Server/Guilds/Mates.h"
#include "Server/Messages.h"
#include "TempFolder.h"

#include <gtest/gtest.h>

// Sends requests to the server's message handlers, as player `me` and at the time `now`.
class ServerTalk : public testing::Test {
protected:
    explicit ServerTalk(int64_t start) : now(start) {
        MessageFamily::MakeTables(database);
        database.Run("DELETE FROM sqlite_sequence");  // begin with the same ids, because the deeds of invented team mates depend on them
    }

    std::string Say(std::string_view path, const std::string& request) {
        Question question{server, database, now, me};
        Database::Change change(database);
        Mates(question).CatchUp();
        auto answer = MessageFamily::Find(path)->answer(question, Json::Parse(request));
        change.Keep();
        me = question.userId;
        told.insert(told.end(), question.news.begin(), question.news.end());
        return answer;
    }
    template <class Request>
    auto Say(const Request& request) {
        return FromJson<typename Request::Response>(Say(Request::Url, ToJson(request)));
    }

    TempFolder folder;
    GameServer server{{folder.path}};
    Database database{":memory:"};
    int64_t now, me = 0;
    std::vector<SocketNews> told;
};
