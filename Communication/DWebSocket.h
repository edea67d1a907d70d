#pragma once

#include "Communication/WebSocket.h"

// What the server tells by itself, as text: a websocket with the player's token that rests while the game is in the
// background. Whoever has one closes it when done, also from inside a message, and keeps it.
class DWebSocket : public RoutineOwner {
public:
    DWebSocket();

    Event<const std::string&> OnMessageHandler{"message from the server"};
    Event<> OnReconnect{"back at the server"};  // time to ask for what was missed

    // Connects with the token of now, which also serves for coming back. Subscribe to OnReconnect afterwards.
    void Initialize(std::string address);
    void Close() { _socket.Close(); }
    bool IsOpen() const { return _socket.Connected(); }

private:
    void OnGoToBackground();
    void OnGoToForeground();

    WebSocket _socket;
};
