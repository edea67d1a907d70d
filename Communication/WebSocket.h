#pragma once

#include "Engine/Network/SocketConnection.h"
#include "Utility/Event.h"

enum class WebSocketCloseCode : int32_t {
    NotSet = 0,
    Normal = 1000,
    Away = 1001,
    ProtocolError = 1002,
    UnsupportedData = 1003,
    Undefined = 1004,
    NoStatus = 1005,
    Abnormal = 1006,
    InvalidData = 1007,
    PolicyViolation = 1008,
    TooBig = 1009,
    MandatoryExtension = 1010,
    ServerError = 1011,
    TlsHandshakeFailure = 1015
};
WebSocketCloseCode ParseCloseCodeEnum(int code);  // Undefined when it is none of these

// A line to the server that comes back by itself after it broke. Main thread only.
class WebSocket final : public RoutineOwner {
public:
    WebSocket() = default;
    explicit WebSocket(std::string url, std::vector<HttpHeader> headers = {}) { SetAddress(std::move(url), std::move(headers)); }

    // "ws://…" or "wss://…"; throws for anything else. The headers go with every handshake, also when coming back.
    void SetAddress(std::string url, std::vector<HttpHeader> headers);

    Event<> OnOpen{"websocket opened"};
    Event<const std::string&> OnMessage{"websocket message"};
    Event<const std::string&> OnError{"websocket error"};
    Event<WebSocketCloseCode> OnClose{"websocket closed"};
    Event<> OnReconnectEstablished{"websocket back"};

    bool EnabledReconnect = false;

    WebSocketState State() const { return _connection ? _connection->State() : WebSocketState::Closed; }
    bool Connected() const { return State() == WebSocketState::Open; }
    bool IsCurrentlyReconnecting() const { return _reconnecting.IsRunning(); }

    void Connect();  // anew, if it was connected
    void Close();    // for good: it doesn't come back until asked to
    void CloseIn(double seconds);  // also while the game draws no frames
    void StayOpen();
    void Reconnect();
    void ReconnectIfNeeded();
    void SendText(std::string_view text);
    void Send(std::string_view bytes);

private:
    Routine Listen(uint32_t connection);
    Routine ComeBack();
    void OnCloseInternal(WebSocketCloseCode code);

    std::string _url;
    std::vector<HttpHeader> _headers;
    std::unique_ptr<SocketConnection> _connection;
    uint32_t _connectionCount = 0;  // whoever listens to an earlier one stops
    RunningRoutine _reconnecting;
    double _closeAt = 0;
    bool _isWanted = false;
};
