#pragma once

#include "Communication/WebSocket.h"

// What the server tells by itself, as text: a websocket with the player's token that rests while the game is in the
// background. Whoever has one closes it when done, also from inside a message, and keeps it. Closed, it stays so until the next
// `Initialize`.
class DWebSocket : public RoutineOwner {
public:
    DWebSocket();

    Event<const std::string&> OnMessageHandler{"message from the server"};
    Event<> OnReconnect{"line to the server"};  // it stands, for the first time or again: ask for what was missed
    Event<> OnLost{"lost line to the server"};  // also with each attempt to come back that fails

    // Subscribe to both afterwards.
    void Initialize(std::string address);
    void Close();
    bool IsOpen() const { return _socket.Connected(); }

private:
    void UseToken();
    void OnGoToBackground();
    void OnGoToForeground();

    std::string _address;
    WebSocket _socket;
};
