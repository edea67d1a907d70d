#pragma once

#include "Engine/Network/Http.h"
#include "Server/GameServer.h"

#include <algorithm>
#include <string>

// These functions call a GameServer directly, without a network. AsItArrives() converts a request or an answer
// to what the other side would receive.

inline IncomingRequest AsItArrives(const HttpRequest& request) {
    auto host = request.url.find("//") + 2, path = request.url.find('/', host);
    IncomingRequest question{.method = request.isPost ? "POST" : "GET", .path = request.url.substr(path), .body = request.body};
    question.path.resize(std::min(question.path.size(), question.path.find('?')));
    question.headers.push_back({"Host", request.url.substr(host, path - host)});
    for (auto& [name, value] : request.headers)
        question.headers.push_back({name, value});
    return question;
}

inline HttpAnswer AsItArrives(OutgoingAnswer said, const HttpRequest& request) {
    HttpAnswer answer;
    answer.transport = said.delay >= request.seconds ? TransportStatus::Timeout
                       : said.isDropped              ? TransportStatus::ConnectionClosed
                       : said.isEndless              ? TransportStatus::MessageLengthLimitExceeded
                                                     : TransportStatus::Success;
    if (answer.transport != TransportStatus::Success)
        return answer;
    answer.status = said.status;
    answer.body = std::move(said.body);
    for (auto& [name, value] : said.headers)
        answer.headers.push_back({name, value});
    return answer;
}

// Returns the request that sends a command to the server, such as {"delay": 5}.
inline HttpRequest CommandFor(const GameServer& server, std::string command) {
    return {.url = server.Address() + "/control",
            .body = std::move(command),
            .isPost = true,
            .headers = {{"Content-Type", "application/json"}, {"X-CONTROL-KEY", server.ControlKey()}}};
}

inline HttpAnswer Ask(GameServer& server, const HttpRequest& request, double& delay) {
    auto said = server.Answer(AsItArrives(request));
    delay = std::min(said.delay, request.seconds);
    return AsItArrives(std::move(said), request);
}
