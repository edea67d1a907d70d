#pragma once

#include "Engine/Routines/Routine.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct HttpHeader {
    std::string name, value;
};

struct HttpRequest {
    std::string url;  // https, or http to this machine
    std::string body;
    bool isPost = false;
    std::vector<HttpHeader> headers;
    double seconds = 20;           // timeout for the whole request
    size_t maxBytes = 16u << 20;   // the largest answer that is accepted
    bool followRedirects = false;  // not allowed together with headers, which may contain secrets
};

// Whether a request got an answer, and if not, why.
enum class TransportStatus : uint8_t {
    Success,
    NameResolutionFailure,
    ConnectFailure,
    ReceiveFailure,
    SendFailure,
    PipelineFailure,
    RequestCanceled,
    ProtocolError,
    ConnectionClosed,
    TrustFailure,
    SecureChannelFailure,
    ServerProtocolViolation,
    KeepAliveFailure,
    Pending,
    Timeout,
    ProxyNameResolutionFailure,
    UnknownError,
    MessageLengthLimitExceeded,
    CacheEntryNotFound,
    RequestProhibitedByCachePolicy,
    RequestProhibitedByProxy
};
std::string_view NameOf(TransportStatus status);

struct HttpAnswer {
    int status = 0;  // such as 200 or 404; 0 if there is no answer
    std::vector<HttpHeader> headers;
    std::string body;
    TransportStatus transport = TransportStatus::RequestCanceled;
    int errorCode = 0;
    std::string message;  // describes the error

    bool Succeeded() const { return transport == TransportStatus::Success && status >= 200 && status < 300; }
    const std::string* FindHeader(std::string_view name) const;  // ignores upper and lower case; null if there is no such header
};

struct HttpExchange;

// A request that has been sent. `co_await` waits for the answer and never
// continues immediately. Destroying this object doesn't cancel the request.
class HttpCall final : public Wait {
public:
    explicit HttpCall(std::shared_ptr<HttpExchange> exchange) : _exchange(std::move(exchange)) {}
    bool IsOver() override;
    const char* Name() const override { return "an answer"; }
    HttpAnswer await_resume();

private:
    std::shared_ptr<HttpExchange> _exchange;
};

// Replaces the network in runs that must be exactly repeatable. It receives all requests on the main thread and answers them there, at
// any time after HandleRequest() has returned. WebSockets don't work with it.
class FakeNetwork {
public:
    using Reply = Callback<HttpAnswer&>;
    virtual void HandleRequest(const HttpRequest& request, Reply reply) = 0;  // `request` exists as long as `reply`
    virtual void Finish(double seconds) = 0;                                  // like Http::Finish

protected:
    ~FakeNetwork() = default;
};

// Sends all HTTP requests of the game on a background thread, which reuses connections. Never
// throws: if a request can't be sent, the answer contains the reason.
class Http {
public:
    static HttpCall Send(HttpRequest request);
    // Calls `then` on the main thread with the answer, unless the owner of this callback has been destroyed.
    static void Send(HttpRequest request, Callback<HttpAnswer&> then);

    // Waits until all requests have been answered, but no longer than `seconds`. Used when the game ends, and by scripts.
    static void Finish(double seconds);

    // Sets how long the IP address of a host name is cached. 0 looks it up each time.
    static void SetDnsCacheSeconds(int seconds);
    static constexpr int DefaultDnsCacheSeconds = 60;

    // Trusts only the certificate authorities in this file, for servers with their own authority. An empty name means the authorities
    // that the device trusts.
    static void SetCertificateAuthorities(std::string file);

    // Sets the login for the game's server: `address` is like "https://name:password@host". The name and password are then sent with
    // every request to that server, also by WebSockets. Returns the address without name and password, so that it may appear in logs.
    // Throws std::invalid_argument if the address isn't allowed.
    static std::string SetServerLogin(std::string address);

    static inline FakeNetwork* Fake = nullptr;
};
