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
WebSocketCloseCode ParseCloseCodeEnum(int code);  // returns Undefined for an unknown code

// A websocket that reconnects after a lost connection if EnabledReconnect is set. Main thread only.
class WebSocket final : public RoutineOwner {
public:
    WebSocket() = default;
    explicit WebSocket(std::string url, std::vector<HttpHeader> headers = {}) { SetAddress(std::move(url), std::move(headers)); }

    // Takes a "ws://…" or "wss://…" address and throws for any other. The headers are sent with every
    // handshake, also when reconnecting.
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

    void Connect();  // replaces an existing connection
    void Close();    // also ends reconnecting
    void CloseIn(double seconds);  // also works while no frames are drawn
    void CancelCloseIn();
    void Reconnect();
    void ReconnectIfNeeded();
    void SendText(std::string_view text);
    void Send(std::string_view bytes);

private:
    Routine Listen(uint32_t connection);
    Routine ReconnectLoop();
    void OnCloseInternal(WebSocketCloseCode code);

    std::string _url;
    std::vector<HttpHeader> _headers;
    std::unique_ptr<SocketConnection> _connection;
    uint32_t _connectionCount = 0;  // the Listen() of an earlier connection stops when this changes
    RunningRoutine _reconnecting;
    double _closeAt = 0;
    bool _shouldBeOpen = false;
};
