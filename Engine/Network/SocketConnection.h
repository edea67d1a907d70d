#pragma once

#include "Engine/Network/Http.h"
#include "Utility/Network/SocketFrames.h"

enum class WebSocketState : uint8_t { Connecting, Open, Closing, Closed };

struct SocketEvent {
    enum class Kind : uint8_t { Opened, Message, Failed, Closed };
    Kind kind = Kind::Closed;
    std::string text;      // the message, or what went wrong
    int closeCode = 1006;  // as the other side said it
};

// One connection to one websocket, on a thread of its own; over once it is closed. Whoever holds it asks for what has
// happened. Let go of, it says goodbye and ends by itself.
class SocketConnection {
public:
    SocketConnection(std::string url, std::vector<HttpHeader> headers);
    ~SocketConnection();
    SocketConnection(const SocketConnection&) = delete;

    WebSocketState State() const;
    bool Take(SocketEvent& event);  // in the order they happened; Closed is the last
    void Send(SocketFrame kind, std::string_view payload);
    void Close(int code);
    void CloseAt(double time);  // of DeviceClock::SecondsSinceStart, also while no frames are drawn; 0: stay

    struct Link;

private:
    std::shared_ptr<Link> _link;
};
