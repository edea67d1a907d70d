#include "Engine/Network/SocketConnection.h"

#include "Engine/Network/Curl.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"

#include <algorithm>
#include <atomic>
#include <list>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>

namespace {
constexpr double PingAfter = 30, LostAfter = 75;  // seconds without data from the server
constexpr double CloseTimeoutSeconds = 1;
constexpr int ConnectionLost = 1006;  // the close code for a connection that ends without one
constexpr size_t MaxHandshakeBytes = 64 << 10;
constexpr size_t MaxWaiting = 1000, MaxWaitingBytes = 4 << 20;

double Now() { return DeviceClock::SecondsSinceStart(); }

struct FreeMulti {
    void operator()(CURLM* multi) const { curl_multi_cleanup(multi); }
};
}  // namespace

// The connection and its thread, which calls Run(). A Link exists until its thread has ended, even if the SocketConnection is destroyed
// earlier.
struct SocketConnection::Link {
    Link(std::string url, std::vector<HttpHeader> headers) : url(std::move(url)), headers(std::move(headers)) {
        StartCurl();
        multi.reset(curl_multi_init());
    }

    // Runs the whole connection: connects, exchanges messages until either side closes it, and reports how it ended.
    void Run() {
        SocketEvent closedEvent;
        try {
            Connect();
            PerformHandshake();
            AddEvent({SocketEvent::Kind::Opened});
            closedEvent.closeCode = ExchangeMessages();
        } catch (const std::exception& error) {
            AddEvent({SocketEvent::Kind::Failed, error.what()});
        }
        state = WebSocketState::Closed;
        AddEvent(std::move(closedEvent));

        if (easy)
            curl_multi_remove_handle(multi.get(), easy.get());
        easy.reset();
        isOver = true;
    }

    // Used instead of Run() if there is no network.
    void Refuse() {
        state = WebSocketState::Closed;
        AddEvent({SocketEvent::Kind::Failed, "there is no network"});
        AddEvent({});  // the Closed event
        isOver = true;
    }

    void SendFrame(std::string_view frame) {
        {
            std::lock_guard lock(mutex);
            outgoing += frame;
        }
        curl_multi_wakeup(multi.get());
    }

    bool ReadNext(SocketEvent& event) {
        std::lock_guard lock(mutex);
        if (events.empty())
            return false;

        bool wasFull = IsFull();
        event = std::move(events.front());
        events.erase(events.begin());
        eventBytes -= event.text.size();
        if (wasFull)
            curl_multi_wakeup(multi.get());  // the thread may receive messages again
        return true;
    }

    // Nothing will read the events any more. Closes the connection in the background.
    void Abandon() {
        isAbandoned = true;
        if (state == WebSocketState::Open)
            Close(1000);
        curl_multi_wakeup(multi.get());
    }

    // Tells the server that the connection ends. It is closed when the server has answered, or after some seconds.
    void Close(int code) {
        auto expectedState = WebSocketState::Open;
        bool wasOpen = state.compare_exchange_strong(expectedState, WebSocketState::Closing);
        if (!wasOpen)
            return;
        closingSince = Now();
        SendFrame(MakeCloseFrame(SocketSide::Client, code));
    }

    std::unique_ptr<CURLM, FreeMulti> multi;
    std::atomic<WebSocketState> state = WebSocketState::Connecting;
    std::atomic<double> closeAt = 0;
    std::atomic<double> closingSince = 0;
    std::atomic<bool> isAbandoned = false, isOver = false;
    std::mutex mutex;  // protects the next three members
    std::vector<SocketEvent> events;
    size_t eventBytes = 0;
    std::string outgoing;
    std::thread thread;

private:
    void AddEvent(SocketEvent event) {
        std::lock_guard lock(mutex);
        eventBytes += event.text.size();
        events.push_back(std::move(event));
    }

    bool IsFull() const { return events.size() >= MaxWaiting || eventBytes >= MaxWaitingBytes; }
    // Returns false if many events are still waiting for the game, for example
    // because it draws no frames. Further messages then wait at the server.
    bool CanReceiveMessages() {
        std::lock_guard lock(mutex);
        return !IsFull();
    }

    std::string HttpUrl() const { return "http" + url.substr(2); }  // "wss://..." becomes "https://..."

    // Connects to the server, without sending anything yet.
    void Connect() {
        easy.reset(curl_easy_init());
        SetAddress(easy.get(), HttpUrl());
        curl_easy_setopt(easy.get(), CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(easy.get(), CURLOPT_SSL_ENABLE_ALPN, 0L);  // don't offer HTTP/2: the handshake is written in HTTP/1.1
        curl_easy_setopt(easy.get(), CURLOPT_QUICK_EXIT, 1L);       // don't wait for an unfinished DNS request at the end
        curl_easy_setopt(easy.get(), CURLOPT_ERRORBUFFER, error);
        curl_multi_add_handle(multi.get(), easy.get());

        while (true) {
            int runningTransfers = 0, remainingMessages = 0;
            curl_multi_perform(multi.get(), &runningTransfers);
            auto* message = curl_multi_info_read(multi.get(), &remainingMessages);
            if (message) {
                if (message->data.result != CURLE_OK)
                    throw std::runtime_error(error[0] ? error : curl_easy_strerror(message->data.result));
                break;
            }
            curl_multi_poll(multi.get(), nullptr, 0, 1000, nullptr);
            ThrowIfAbandoned();
        }
        curl_easy_getinfo(easy.get(), CURLINFO_ACTIVESOCKET, &socket);
    }

    // Asks the server to switch this connection from HTTP to WebSocket messages. Throws if the server refuses.
    void PerformHandshake() {
        auto key = MakeSocketKey();
        sending = MakeHandshakeRequest(key);

        size_t endOfHead;
        while ((endOfHead = received.find("\r\n\r\n")) == std::string::npos) {
            if (received.size() > MaxHandshakeBytes || !TransferData())
                throw std::runtime_error("the server ended the handshake");
            ThrowIfAbandoned();
        }

        if (!received.starts_with("HTTP/1.1 101"))
            throw std::runtime_error(Compose("the server refused: ", Excerpt(received.substr(0, received.find('\r')), 200)));
        if (HeaderOf(std::string_view(received).substr(0, endOfHead + 2), "Sec-WebSocket-Accept") != AnswerSocketKey(key))
            throw std::runtime_error("the server speaks no websocket");
        received.erase(0, endOfHead + 4);  // the rest is already part of the first message
        state = WebSocketState::Open;
    }

    // Returns the HTTP request that asks for a WebSocket connection. The server's answer must fit the key.
    std::string MakeHandshakeRequest(const std::string& key) {
        std::unique_ptr<CURLU, FreeCurl> parsed(curl_url());
        curl_url_set(parsed.get(), CURLUPART_URL, HttpUrl().c_str(), 0);
        auto port = PartOf(parsed.get(), CURLUPART_PORT);
        auto query = PartOf(parsed.get(), CURLUPART_QUERY);
        auto request =
            Compose("GET ", PartOf(parsed.get(), CURLUPART_PATH), query.empty() ? "" : "?", query,
                    " HTTP/1.1\r\nHost: ", PartOf(parsed.get(), CURLUPART_HOST), port.empty() ? "" : ":", port,
                    "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: ", key, "\r\n");

        AddLogin(headers, HttpUrl());
        MakeHeaderList(headers);  // only checks the headers: throws if one isn't allowed
        for (auto& [name, value] : headers)
            request += Compose(name, ": ", value, "\r\n");
        return request + "\r\n";
    }

    // Returns the value of a header, or an empty text if it is missing. `head` consists of lines that end with "\r\n".
    static std::string_view HeaderOf(std::string_view head, std::string_view name) {
        size_t start = 0;
        while (true) {
            size_t end = head.find("\r\n", start);
            if (end == std::string_view::npos)
                return {};

            auto line = head.substr(start, end - start);
            bool hasThisName = line.size() > name.size() && line[name.size()] == ':' && EqualsAnyCase(line.substr(0, name.size()), name);
            if (hasThisName)
                return line.substr(std::min(line.size(), line.find_first_not_of(" \t", name.size() + 1)));
            start = end + 2;
        }
    }

    // Exchanges messages until the connection ends. Returns the close code of the server, or 1006 if the connection was lost.
    int ExchangeMessages() {
        lastReceiveTime = Now();
        double lastPing = lastReceiveTime;
        while (true) {
            reader.Add(std::exchange(received, {}));
            auto closeCode = HandleMessages();
            if (closeCode)
                return *closeCode;

            double now = Now();
            if (closeAt != 0 && now >= closeAt)  // set by the game with SocketConnection::CloseAt()
                Close(1000);  // does nothing if the connection is already closing
            // Wait for the server's answer to Close(): five seconds, or only one if the game has already destroyed its SocketConnection.
            double maxClosingSeconds = isAbandoned ? CloseTimeoutSeconds : 5;
            if (state == WebSocketState::Closing && closingSince != 0 && now > closingSince + maxClosingSeconds)
                return ConnectionLost;

            if (now > lastReceiveTime + LostAfter)
                throw std::runtime_error("the server has gone silent");
            if (now > std::max(lastReceiveTime, lastPing) + PingAfter) {
                SendFrame(MakeSocketFrame(SocketSide::Client, SocketFrame::Ping, {}));
                lastPing = now;
            }

            if (!CanReceiveMessages()) {
                lastReceiveTime = now;  // the server isn't silent: this thread doesn't read its data now
                curl_multi_poll(multi.get(), nullptr, 0, 250, nullptr);
                SendPendingData();
            } else if (!TransferData()) {
                return ConnectionLost;
            }
        }
    }

    // Handles the received messages. Returns the close code if the server has closed the connection.
    std::optional<int> HandleMessages() {
        SocketMessage message;
        while (CanReceiveMessages() && ReadMessage(message)) {
            switch (message.kind) {
            case SocketFrame::Text:
            case SocketFrame::Binary: AddEvent({SocketEvent::Kind::Message, std::move(message.payload)}); break;
            case SocketFrame::Ping: SendFrame(MakeSocketFrame(SocketSide::Client, SocketFrame::Pong, message.payload)); break;
            case SocketFrame::Close: {
                auto previousState = state.exchange(WebSocketState::Closing);
                if (previousState == WebSocketState::Open) {
                    SendFrame(MakeSocketFrame(SocketSide::Client, SocketFrame::Close, message.payload.substr(0, 2)));
                    Flush();
                }
                return message.CloseCode();
            }
            default: break;
            }
        }
        return std::nullopt;
    }

    // Reads the next complete message. Returns false if there is none yet. If the server has sent invalid data, closes the connection and
    // throws.
    bool ReadMessage(SocketMessage& message) {
        try {
            return reader.ReadNext(message);
        } catch (const SocketError& broken) {
            Close(broken.code);
            Flush();
            throw;
        }
    }

    void ThrowIfAbandoned() {
        if (isAbandoned)
            throw std::runtime_error("nobody waits for it any more");
    }

    // Sends the remaining data before the connection ends, but only tries it for a short time.
    void Flush() {
        double deadline = Now() + CloseTimeoutSeconds;
        bool isConnected = true;
        while (isConnected && HasDataToSend() && Now() < deadline)
            isConnected = TransferData();
    }

    bool HasDataToSend() {
        std::lock_guard lock(mutex);
        sending += std::exchange(outgoing, {});
        return !sending.empty();
    }

    // Sends as much as possible without waiting.
    CURLcode SendPendingData() {
        CURLcode code = CURLE_OK;
        while (HasDataToSend() && code == CURLE_OK) {
            size_t count = 0;
            code = curl_easy_send(easy.get(), sending.data(), sending.size(), &count);
            sending.erase(0, count);
        }
        return code;
    }

    // Sends as much waiting data as possible, then waits a moment for data from the server. Returns false if the connection has ended.
    bool TransferData() {
        auto sendResult = SendPendingData();
        bool isSendingBlocked = sendResult == CURLE_AGAIN;
        if (sendResult != CURLE_OK && !isSendingBlocked)
            return false;

        constexpr size_t MaxBytesAtOnce = 1 << 20;
        char bytes[8192];
        auto previousSize = received.size();
        bool hasWaited = false;
        while (true) {
            size_t count = 0;
            auto result = curl_easy_recv(easy.get(), bytes, sizeof bytes, &count);
            if (result == CURLE_OK && count > 0) {
                received.append(bytes, count);
                lastReceiveTime = Now();
                if (received.size() > MaxBytesAtOnce)
                    return true;
                hasWaited = true;  // there is data, so don't wait for more
                continue;
            }

            bool hasEnded = result != CURLE_AGAIN;
            if (hasEnded)
                return received.size() > previousSize;  // the caller first handles what has arrived
            if (hasWaited)
                return true;

            curl_waitfd wait{socket, static_cast<short>(CURL_WAIT_POLLIN | (isSendingBlocked ? CURL_WAIT_POLLOUT : 0)), 0};
            curl_multi_poll(multi.get(), &wait, 1, 250, nullptr);
            hasWaited = true;
        }
    }

    std::string url;
    std::vector<HttpHeader> headers;
    CurlHandle easy;
    curl_socket_t socket = CURL_SOCKET_BAD;
    char error[CURL_ERROR_SIZE] = {};
    std::string received, sending;
    SocketReader reader{SocketSide::Server};
    double lastReceiveTime = 0;
};

namespace {
// Owns the threads of all connections. Joins the finished threads when a connection is added, and all threads when the program ends.
class Links {
public:
    static Links& Get() {
        StartCurl();
        static Links links;
        return links;
    }
    ~Links() {
        for (auto& link : _links)
            link->Abandon();
        for (auto& link : _links)
            link->thread.join();
    }
    void Add(std::shared_ptr<SocketConnection::Link> link) {
        _links.remove_if([](auto& existing) {
            bool isOver = existing->isOver;
            if (isOver)
                existing->thread.join();
            return isOver;
        });
        link->thread = std::thread([runningLink = link.get()] { runningLink->Run(); });
        _links.push_back(std::move(link));
    }

private:
    std::list<std::shared_ptr<SocketConnection::Link>> _links;
};
}  // namespace

SocketConnection::SocketConnection(std::string url, std::vector<HttpHeader> headers)
    : _link(std::make_shared<Link>(std::move(url), std::move(headers))) {
    if (Http::Fake)
        _link->Refuse();
    else
        Links::Get().Add(_link);
}

SocketConnection::~SocketConnection() { _link->Abandon(); }

WebSocketState SocketConnection::State() const { return _link->state; }

bool SocketConnection::ReadNext(SocketEvent& event) { return _link->ReadNext(event); }

void SocketConnection::Send(SocketFrame kind, std::string_view payload) {
    if (State() == WebSocketState::Open)
        _link->SendFrame(MakeSocketFrame(SocketSide::Client, kind, payload));
}

void SocketConnection::Close(int code) { _link->Close(code); }

void SocketConnection::CloseAt(double time) {
    _link->closeAt = time;
    curl_multi_wakeup(_link->multi.get());
}
