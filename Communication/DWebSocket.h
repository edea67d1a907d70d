#pragma once

#include "Communication/WebSocket.h"

// A websocket that receives the messages which the server sends by itself. It connects with the player's token, closes after the game has
// been in the background for 10 seconds, and is opened again when the game returns. After Close() it stays closed until the next
// Initialize(). A message handler may call Close(), but must not destroy this object.
class DWebSocket : public RoutineOwner {
public:
    DWebSocket();

    Event<const std::string&> OnMessageHandler{"message from the server"};
    Event<> OnReconnect{"line to the server"};  // raised each time the connection is opened: fetch the missed messages then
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
