#pragma once

#include "Engine/Network/Http.h"
#include "Server/GameServer.h"

#include <algorithm>
#include <string>

// These functions call a GameServer directly, without a network. AsReceived() converts a request or an answer
// to what the other side would receive.

inline IncomingRequest AsReceived(const HttpRequest& request) {
    size_t hostStart = request.url.find("//") + 2, pathStart = request.url.find('/', hostStart);
    IncomingRequest incoming{.method = request.isPost ? "POST" : "GET", .path = request.url.substr(pathStart), .body = request.body};
    incoming.path.resize(std::min(incoming.path.size(), incoming.path.find('?')));
    incoming.headers.push_back({"Host", request.url.substr(hostStart, pathStart - hostStart)});
    for (auto& [name, value] : request.headers)
        incoming.headers.push_back({name, value});
    return incoming;
}

// The server can be told to answer late, wrongly or not at all. Returns what the game's connection reports then.
inline TransportStatus FindTransportStatus(const OutgoingAnswer& sent, const HttpRequest& request) {
    if (sent.delay >= request.seconds)
        return TransportStatus::Timeout;
    if (sent.isDropped)
        return TransportStatus::ConnectionClosed;
    if (sent.isEndless)
        return TransportStatus::MessageLengthLimitExceeded;
    return TransportStatus::Success;
}

// Returns the answer as the game receives it. If it comes too late or incomplete, this is only an error of the connection.
inline HttpAnswer AsReceived(OutgoingAnswer sent, const HttpRequest& request) {
    HttpAnswer answer;
    answer.transport = FindTransportStatus(sent, request);
    if (answer.transport != TransportStatus::Success)
        return answer;

    answer.status = sent.status;
    answer.body = std::move(sent.body);
    for (auto& [name, value] : sent.headers)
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

// Returns the server's answer. `delay` is set to the seconds until it arrives.
inline HttpAnswer Ask(GameServer& server, const HttpRequest& request, double& delay) {
    auto sent = server.Answer(AsReceived(request));
    delay = std::min(sent.delay, request.seconds);
    return AsReceived(std::move(sent), request);
}
