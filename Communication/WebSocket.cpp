#include "Communication/WebSocket.h"

#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"

#include <stdexcept>

WebSocketCloseCode ParseCloseCodeEnum(int code) {
    bool isKnown = (code >= 1000 && code <= 1011) || code == 1015 || code == 0;
    return isKnown ? static_cast<WebSocketCloseCode>(code) : WebSocketCloseCode::Undefined;
}

void WebSocket::SetAddress(std::string url, std::vector<HttpHeader> headers) {
    auto scheme = url.substr(0, url.find("://"));
    if (scheme != "ws" && scheme != "wss")
        throw std::invalid_argument("Unsupported protocol: " + scheme);
    _url = std::move(url);
    _headers = std::move(headers);
}

void WebSocket::Connect() {
    _shouldBeOpen = true;
    _connection = std::make_unique<SocketConnection>(_url, _headers);
    _connection->CloseAt(_closeAt);
    ++_connectionCount;
    StartRoutine(Listen(_connectionCount));
}

// Reads the events of a connection in each frame and passes them on, until it is closed or replaced by a new connection.
Routine WebSocket::Listen(uint32_t connection) {
    constexpr int MaxPerFrame = 1000;  // a server that sends without end must not block the game
    int eventsInThisFrame = 0;
    while (connection == _connectionCount) {
        SocketEvent event;
        bool hasEvent = eventsInThisFrame < MaxPerFrame && _connection->ReadNext(event);
        if (!hasEvent) {
            eventsInThisFrame = 0;
            co_await NextFrame();
            continue;
        }

        ++eventsInThisFrame;
        switch (event.kind) {
        case SocketEvent::Kind::Opened: OnOpen.Raise(); break;
        case SocketEvent::Kind::Message:
            if (_shouldBeOpen)  // ignore messages that arrive after Close()
                OnMessage.Raise(event.text);
            break;
        case SocketEvent::Kind::Failed:
            LogWarning(Compose("websocket: ", event.text));
            OnError.Raise(event.text);
            break;
        case SocketEvent::Kind::Closed: OnCloseInternal(ParseCloseCodeEnum(event.closeCode)); co_return;
        }
    }
}

void WebSocket::OnCloseInternal(WebSocketCloseCode code) {
    if (code != WebSocketCloseCode::Normal && EnabledReconnect && _shouldBeOpen)
        Reconnect();
    OnClose.Raise(code);
}

// Closes the connection and doesn't open it again. While it is still being opened, the server can't get a closing message, so drops it.
void WebSocket::Close() {
    _shouldBeOpen = false;
    _reconnecting.Stop();
    if (State() == WebSocketState::Connecting) {
        ++_connectionCount;  // stops Listen()
        _connection.reset();
    } else if (_connection) {
        _connection->Close(static_cast<int>(WebSocketCloseCode::Normal));
    }
}

void WebSocket::CloseIn(double seconds) {
    _closeAt = DeviceClock::SecondsSinceStart() + seconds;
    if (_connection)
        _connection->CloseAt(_closeAt);
}

void WebSocket::CancelCloseIn() {
    _closeAt = 0;
    if (_connection)
        _connection->CloseAt(0);
}

void WebSocket::Reconnect() {
    if (IsCurrentlyReconnecting())
        return;
    _shouldBeOpen = true;
    _reconnecting = StartRoutine(ReconnectLoop());
}

void WebSocket::ReconnectIfNeeded() {
    if (!Connected())
        Reconnect();
}

// Tries to connect every few seconds, until it succeeds, or until the time that was set with CloseIn() has come.
Routine WebSocket::ReconnectLoop() {
    // During the first eight polls, waits for a running handshake. From the ninth poll on, counted over all attempts, starts a new
    // handshake if the last one hasn't succeeded after 12 seconds.
    constexpr int PatientPolls = 9;
    int pollsWhileConnecting = 0;
    while (!Connected()) {
        co_await RealSeconds(2);
        if (_closeAt != 0 && DeviceClock::SecondsSinceStart() >= _closeAt)
            co_return;

        bool isConnecting = State() == WebSocketState::Connecting;
        if (isConnecting)
            ++pollsWhileConnecting;
        bool isHanging = isConnecting && pollsWhileConnecting >= PatientPolls;
        if (State() == WebSocketState::Closed || isHanging) {
            Connect();
            co_await RealSeconds(10);  // gives the handshake time before the next poll
        }
    }
    OnReconnectEstablished.Raise();
}

void WebSocket::SendText(std::string_view text) {
    if (_connection && !text.empty())
        _connection->Send(SocketFrame::Text, text);
}

void WebSocket::Send(std::string_view bytes) {
    if (_connection && !bytes.empty())
        _connection->Send(SocketFrame::Binary, bytes);
}
