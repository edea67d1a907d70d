#pragma once

#include "Engine/Network/Http.h"
#include "Utility/Network/SocketFrames.h"

enum class WebSocketState : uint8_t { Connecting, Open, Closing, Closed };

struct SocketEvent {
    enum class Kind : uint8_t { Opened, Message, Failed, Closed };
    Kind kind = Kind::Closed;
    std::string text;      // the message or the error
    int closeCode = 1006;  // the server's code; 1006: the connection was lost
};

// A WebSocket connection, which runs on its own thread and can't be used again once it is closed. Call ReadNext() regularly to get its
// events. The destructor closes the connection in the background.
class SocketConnection {
public:
    SocketConnection(std::string url, std::vector<HttpHeader> headers);
    ~SocketConnection();
    SocketConnection(const SocketConnection&) = delete;

    WebSocketState State() const;
    bool ReadNext(SocketEvent& event);  // writes the next event to `event`; false if there is none; the last event is Closed
    void Send(SocketFrame kind, std::string_view payload);
    void Close(int code);
    // Closes the connection at this time of DeviceClock::SecondsSinceStart(), even while no frames are drawn. 0 cancels this.
    void CloseAt(double time);

    struct Link;

private:
    std::shared_ptr<Link> _link;
};
