#pragma once

#include "Communication/WebSocket.h"

// Receives messages that the server sends without being asked. It is a websocket with the player's token, which closes after 10 seconds in
// the background and reconnects when the game returns. After Close() it stays closed until the next Initialize(). Close() may be called
// from a message handler, but don't destroy this object there.
class DWebSocket : public RoutineOwner {
public:
    DWebSocket();

    Event<const std::string&> OnMessageHandler{"message from the server"};
    Event<> OnReconnect{"line to the server"};  // connected, for the first time or again: fetch the missed messages
    Event<> OnLost{"lost line to the server"};  // also raised for each failed attempt to reconnect

    // Connects. Removes all subscribers of OnReconnect and OnLost, so subscribe to them afterwards.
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
