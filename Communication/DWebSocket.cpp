#include "Communication/DWebSocket.h"

#include "Communication/RestService.h"
#include "Engine/Scene/World.h"

// Passes on the events of the underlying websocket. When a connection is lost, sets the player's current token for the next one.
DWebSocket::DWebSocket() {
    _socket.EnabledReconnect = true;
    _socket.OnMessage.Subscribe(*this, [this](const std::string& text) { OnMessageHandler.Raise(text); });
    _socket.OnOpen.Subscribe(*this, [this] { OnReconnect.Raise(); });
    _socket.OnClose.Subscribe(*this, [this] {
        UseToken();
        OnLost.Raise();
    });
}

// Connects to the server after a login. An earlier login may have connected already: removes its subscribers, because the new login
// subscribes again, and closes its connection.
void DWebSocket::Initialize(std::string address) {
    OnReconnect.UnsubscribeAll();
    OnLost.UnsubscribeAll();
    Close();  // also unsubscribes from the events of the world
    auto& world = World::Get();
    world.onQuit.Subscribe(*this, &DWebSocket::Close);
    world.onToBackground.Subscribe(*this, &DWebSocket::OnGoToBackground);
    world.onFromBackground.Subscribe(*this, &DWebSocket::OnGoToForeground);

    _address = std::move(address);
    UseToken();
    _socket.Connect();
}

// Lets the next connection send the current token, because each login makes earlier tokens invalid.
void DWebSocket::UseToken() {
    std::vector<HttpHeader> headers;
    auto& token = RestService::Instance().ServerToken;
    if (!token.empty())
        headers.push_back({std::string(RestService::AuthHeaderName), token});
    _socket.SetAddress(_address, std::move(headers));
}

void DWebSocket::Close() {
    auto& world = World::Get();
    for (auto* event : {&world.onQuit, &world.onToBackground, &world.onFromBackground})
        event->Unsubscribe(*this);
    _socket.CancelCloseIn();  // cancels CloseIn(), which would also close the next connection
    _socket.Close();
}

// Keeps the connection if the player only looks at a message in another app, and closes it after a longer absence.
void DWebSocket::OnGoToBackground() { _socket.CloseIn(10); }

void DWebSocket::OnGoToForeground() {
    _socket.CancelCloseIn();
    _socket.ReconnectIfNeeded();
}
