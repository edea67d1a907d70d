#include "Server/HttpServer.h"

#include "Utility/Guard.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <system_error>

namespace {
constexpr size_t MaxHeadBytes = 64 << 10, MaxBodyBytes = 32 << 20, MaxConnections = 300;
// Any client can register as a player, and send large requests. They would fill the memory, so the server reads only a few of them at a
// time. Usual saved games never have to wait, because they are smaller than MaxUsualBodyBytes.
constexpr size_t MaxUnverifiedBodyBytes = 6 << 20, MaxSmallBodyBytes = 64 << 10, MaxUsualBodyBytes = 1 << 20;
constexpr double UnverifiedIdleSeconds = 5, UnverifiedBodySeconds = 30, WriteSeconds = 120;
constexpr double CloseAnswerSeconds = 2;  // how long the server waits for the answer to a websocket's close frame

// Returns the real time in seconds, even while a test controls the game's clock.
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Returns true as soon as the connection has data or has ended, or false if neither happens in time.
bool WaitForData(int file, double seconds) {
    pollfd wait{file, POLLIN, 0};
    return poll(&wait, 1, static_cast<int>(seconds * 1000) + 1) > 0;
}

std::string HashOfLogin(std::string_view header) { return ToHex(Sha256(header)); }

// Returns nothing if the length is invalid or not given in advance.
std::optional<size_t> LengthOfBody(const IncomingRequest& request) {
    if (!request.Header("Transfer-Encoding").empty())
        return std::nullopt;
    auto text = request.Header("Content-Length");
    if (text.empty())
        return 0;

    size_t length = 0;
    auto* end = text.data() + text.size();
    auto result = std::from_chars(text.data(), end, length);
    bool isNumber = result.ec == std::errc() && result.ptr == end;
    return isNumber ? std::optional(length) : std::nullopt;
}

// Reads the first line and the headers of a request. Returns false if the first line is invalid.
bool ParseHead(std::string_view head, IncomingRequest& request) {
    auto firstLine = head.substr(0, head.find('\r'));
    auto space = firstLine.find(' '), lastSpace = firstLine.rfind(' ');
    if (lastSpace == std::string_view::npos || lastSpace <= space)
        return false;
    request.method = firstLine.substr(0, space);
    request.path = firstLine.substr(space + 1, lastSpace - space - 1);
    request.path.resize(std::min(request.path.size(), request.path.find('?')));

    constexpr size_t LineEndLength = 2;  // "\r\n"
    size_t position = firstLine.size();
    while (position < head.size()) {
        position += LineEndLength;
        auto line = head.substr(position, head.find('\r', position) - position);
        auto colon = line.find(':');
        if (colon != std::string_view::npos)
            request.headers.push_back({std::string(line.substr(0, colon)), std::string(StringUtil::Trim(line.substr(colon + 1)))});
        position += line.size();
    }
    return true;
}
}  // namespace

std::string_view IncomingRequest::Header(std::string_view name) const {
    for (auto& header : headers)
        if (EqualsAnyCase(header.name, name))
            return header.value;
    return {};
}

// Opens the port, and starts a thread that accepts connections from this machine.
void HttpServer::Start(uint16_t port, double idleSeconds, std::string_view login) {
    _idleSeconds = idleSeconds;
    if (!login.empty())
        _loginHash = HashOfLogin(Compose("Basic ", ToBase64(reinterpret_cast<const uint8_t*>(login.data()), login.size())));

    auto fail = [&](const char* step) {
        throw std::system_error(errno, std::generic_category(), Compose("the local server can't ", step, " port ", port));
    };
    _listeningSocket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (_listeningSocket < 0)
        fail("open");
    int yes = 1;
    setsockopt(_listeningSocket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);

    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bool isListening = bind(_listeningSocket, reinterpret_cast<sockaddr*>(&address), size) == 0 && listen(_listeningSocket, 64) == 0 &&
                       getsockname(_listeningSocket, reinterpret_cast<sockaddr*>(&address), &size) == 0;
    if (!isListening) {
        int error = errno;  // close() may change it
        close(_listeningSocket);
        _listeningSocket = -1;
        errno = error;
        fail("listen on");
    }

    _port = ntohs(address.sin_port);
    _acceptor = std::thread([this] { Accept(); });
}

// Ends all connections, and waits until their threads have finished.
void HttpServer::Stop() {
    {
        std::lock_guard lock(_mutex);
        if (_listeningSocket < 0)
            return;
        _isStopping = true;
        shutdown(_listeningSocket, SHUT_RDWR);
        for (auto& connection : _connections)
            if (!connection.isOver)
                shutdown(connection.file, SHUT_RDWR);
    }

    _stopped.notify_all();
    _acceptor.join();
    for (auto& connection : _connections)
        connection.thread.join();
    _connections.clear();
    close(_listeningSocket);
    _listeningSocket = -1;
}

// Waits for new connections until the server stops. Each one gets a thread of its own.
void HttpServer::Accept() {
    for (;;) {
        int file = accept4(_listeningSocket, nullptr, nullptr, SOCK_CLOEXEC);
        bool hasFailed = file < 0;  // too many files are open, or the server stops
        if (hasFailed && Sleep(0.1))
            continue;  // the server doesn't stop, so try again

        std::lock_guard lock(_mutex);
        if (_isStopping) {
            if (file >= 0)
                close(file);
            return;
        }

        // Remove the connections that are over.
        _connections.remove_if([](Connection& connection) {
            if (connection.isOver)
                connection.thread.join();
            return connection.isOver;
        });
        bool hasRoom = _connections.size() < MaxConnections || CloseIdleConnection();
        if (hasRoom)
            AddConnection(file);
        else
            close(file);
    }
}

// Starts a thread that answers all requests of a new connection. Closes the connection if this process can't have more threads.
void HttpServer::AddConnection(int file) {
    int yes = 1;
    setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    timeval timeout{.tv_sec = 10, .tv_usec = 0};
    setsockopt(file, SOL_SOCKET, SO_SNDTIMEO, &timeout, sizeof timeout);

    auto& connection = _connections.emplace_back();
    connection.file = file;
    auto serve = [this, &connection] {
        Guard("local server", [&] { Serve(connection); });
        // Free the memory now, because this object exists until the next connection comes. An assignment would keep it.
        std::string().swap(connection.received);
        std::lock_guard lock(_mutex);
        connection.isOver = true;
        close(connection.file);
    };
    try {
        connection.thread = std::thread(serve);
    } catch (const std::system_error&) {
        close(file);
        _connections.pop_back();
        CloseIdleConnection();  // so that the next client gets a thread
    }
}

// Closes the connection that has been idle for longest, so that idle connections can't keep new ones out. Connections that have never sent
// a valid request are closed first. Returns false if no connection is idle.
bool HttpServer::CloseIdleConnection() {
    auto rank = [](Connection& connection) { return std::pair(!connection.isUnverified, connection.waitingSince.load()); };
    Connection* longestIdle = nullptr;
    for (auto& connection : _connections) {
        bool isIdle = !connection.isOver && connection.waitingSince > 0;
        if (isIdle && (!longestIdle || rank(connection) < rank(*longestIdle)))
            longestIdle = &connection;
    }
    if (!longestIdle)
        return false;

    longestIdle->waitingSince = 0;
    shutdown(longestIdle->file, SHUT_RDWR);
    return true;
}

// Waits for some seconds. Returns false as soon as the server stops.
bool HttpServer::Sleep(double seconds) {
    std::unique_lock lock(_mutex);
    return !_stopped.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return _isStopping; });
}

double HttpServer::IdleDeadline() const { return Now() + _idleSeconds; }

// Waits until the client sends something, and adds it to connection.received. Returns false if nothing comes before the deadline, or if the
// connection was closed.
bool HttpServer::Receive(Connection& connection, double deadline) {
    double secondsLeft = deadline - Now();
    if (secondsLeft <= 0 || !WaitForData(connection.file, secondsLeft))
        return false;

    char bytes[16384];
    auto count = recv(connection.file, bytes, sizeof bytes, 0);
    if (count <= 0)
        return false;
    connection.received.append(bytes, static_cast<size_t>(count));
    return true;
}

bool HttpServer::Write(Connection& connection, std::string_view bytes, int flags) {
    double deadline = Now() + WriteSeconds;
    while (!bytes.empty()) {
        auto count = send(connection.file, bytes.data(), bytes.size(), MSG_NOSIGNAL | flags);
        if (count <= 0 || Now() > deadline)
            return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

// ReadHead() and ReadBody() return false if the connection was closed, if the data is invalid, or if it doesn't arrive completely in time.
bool HttpServer::ReadHead(Connection& connection, IncomingRequest& request) {
    auto& received = connection.received;
    connection.waitingSince = Now();
    // A client that hasn't shown yet that it belongs to a player has less time, so that it can't keep a connection from players.
    double deadline = connection.isUnverified ? std::min(IdleDeadline(), Now() + UnverifiedIdleSeconds) : IdleDeadline();

    constexpr std::string_view EndOfHead = "\r\n\r\n";
    size_t end = received.find(EndOfHead);
    while (end == std::string::npos) {
        if (received.size() > MaxHeadBytes || !Receive(connection, deadline))
            return false;
        end = received.find(EndOfHead);
    }

    if (!ParseHead(std::string_view(received.data(), end), request))
        return false;
    received.erase(0, end + EndOfHead.size());
    return true;
}

bool HttpServer::ReadBody(Connection& connection, IncomingRequest& request, size_t length) {
    auto& received = connection.received;
    // As in ReadHead(), a client that isn't known as a player yet has less time.
    double deadline = connection.isUnverified ? std::min(IdleDeadline(), Now() + UnverifiedBodySeconds) : IdleDeadline();
    received.reserve(length);
    while (received.size() < length)
        if (!Receive(connection, deadline))
            return false;

    auto nextRequest = received.substr(length);
    received.resize(length);
    request.body = std::exchange(received, std::move(nextRequest));
    return true;
}

// Waits until there is room for another large body in memory. Returns null if the connection has to be closed instead: to make room for
// others, or if a large answer, which is in memory already, can't be sent at once.
HttpServer::Turn HttpServer::AwaitTurn(const Connection& connection) {
    while (!_turns.try_acquire_for(std::chrono::milliseconds(100)))
        if (connection.waitingSince == 0 || !Sleep(0))
            return nullptr;
    return Turn(&_turns);
}

bool HttpServer::WriteAnswer(Connection& connection, const OutgoingAnswer& answer) {
    auto head = Compose("HTTP/1.1 ", answer.status, answer.status < 300 ? " OK" : " Refused", "\r\n");
    for (auto& [name, value] : answer.headers)
        head += Compose(name, ": ", value, "\r\n");

    if (answer.isEndless) {  // tests check that the game doesn't read such an answer forever
        std::string spaces(65536, ' ');
        if (!Write(connection, head + "\r\n"))
            return false;
        while (Write(connection, spaces)) {
        }
        return false;
    }
    return Write(connection, Compose(head, "Content-Length: ", answer.body.size(), "\r\n\r\n", answer.body));
}

// Checks the Host header against DNS rebinding: a web page can let its own host name point to this machine. Its requests then come from the
// player's browser, but still contain that host name.
bool HttpServer::HasLocalHost(const IncomingRequest& request) const {
    auto host = request.Header("Host");
    auto port = Compose(':', _port);
    if (!host.ends_with(port))
        return false;
    host.remove_suffix(port.size());
    return host == "127.0.0.1" || EqualsAnyCase(host, "localhost");
}

bool HttpServer::IsAuthorized(const IncomingRequest& request) const {
    return _loginHash.empty() || HashOfLogin(request.Header("Authorization")) == _loginHash;
}

// Reads the rest of the request after the answer: a client that is still sending couldn't read the answer if the
// connection were closed at once.
void HttpServer::Refuse(Connection& connection, int status) {
    WriteAnswer(connection, {.status = status});
    shutdown(connection.file, SHUT_WR);
    double deadline = Now() + 1;
    while (Receive(connection, deadline))
        connection.received.clear();
}

void HttpServer::Serve(Connection& connection) {
    bool isOpen = true;
    while (isOpen)
        isOpen = ServeRequest(connection);
}

// Reads the next request and answers it. Returns false if the connection has to be closed. Only a few large requests and answers may be in
// memory at the same time, so each of them waits for its turn. Clients that aren't known as players yet can only send smaller requests, and
// wait for their turn more often.
bool HttpServer::ServeRequest(Connection& connection) {
    IncomingRequest request;
    if (!ReadHead(connection, request))
        return false;
    if (!HasLocalHost(request)) {
        Refuse(connection, 421);
        return false;
    }
    if (!IsAuthorized(request)) {
        Refuse(connection, 403);
        return false;
    }
    if (connection.isUnverified && KnowsSender(request))
        connection.isUnverified = false;

    auto length = LengthOfBody(request);
    if (!length)
        return false;
    if (*length > (connection.isUnverified ? MaxUnverifiedBodyBytes : MaxBodyBytes)) {
        Refuse(connection, 413);
        return false;
    }
    bool needsTurn = *length > (connection.isUnverified ? MaxSmallBodyBytes : MaxUsualBodyBytes);
    auto turn = needsTurn ? AwaitTurn(connection) : nullptr;  // until the request is answered
    if (needsTurn && !turn)
        return false;
    if (!ReadBody(connection, request, *length))
        return false;
    connection.waitingSince = 0;  // the request is complete, so CloseIdleConnection() must not close this connection now

    bool opensSocket = !request.Header("Sec-WebSocket-Key").empty();
    if (opensSocket) {
        // A websocket can stay open for hours. So free the memory of the body now, and let the next large request begin.
        std::string().swap(request.body);
        turn.reset();

        int64_t listener = FindListener(request);
        if (listener != 0)
            ServeSocket(connection, request, listener);
        else
            WriteAnswer(connection, {.status = 401});
        return false;
    }

    // A test or a developer can order that an answer is late or gets lost.
    auto answer = Answer(request);
    if (answer.delay > 0 && !Sleep(answer.delay))
        return false;
    if (answer.isDropped) {
        // Send a part of an answer: if a connection ends without any data, the client's network library
        // repeats the request by itself.
        Write(connection, "HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n");
        return false;
    }

    // An answer stays in memory until the client has read it. So only a few large ones are sent at a time. Usual answers
    // needn't wait, not even those with a saved game.
    bool isLargeAnswer = answer.body.size() > MaxUsualBodyBytes;
    if (isLargeAnswer && !turn) {
        turn = AwaitTurn(connection);
        if (!turn)
            return false;
    }
    return WriteAnswer(connection, answer);
}

// Turns a connection into a websocket, and answers its control frames until it is closed. `listener` is the id of the player who has opened
// it.
void HttpServer::ServeSocket(Connection& connection, const IncomingRequest& request, int64_t listener) {
    {
        std::lock_guard lock(_mutex);  // prevents other threads from writing to the websocket before the handshake
        auto handshake = Compose("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ",
                                 AnswerSocketKey(request.Header("Sec-WebSocket-Key")), "\r\n\r\n");
        if (!Write(connection, handshake, MSG_DONTWAIT))
            return;
        connection.socket = {request.path, listener};
    }

    // The game sends no messages on its websockets. So refuse long ones: every player can open many websockets, and unfinished messages
    // would fill the memory.
    SocketReader reader(SocketSide::Client, MaxSmallBodyBytes);
    bool isOpen = true;
    try {
        while (isOpen) {
            reader.Add(std::exchange(connection.received, {}));
            SocketMessage message;
            while (reader.ReadNext(message)) {
                if (message.kind == SocketFrame::Ping)
                    WriteFrame(connection, MakeSocketFrame(SocketSide::Server, SocketFrame::Pong, message.payload));
                if (message.kind == SocketFrame::Close) {
                    WriteCloseFrame(connection, MakeSocketFrame(SocketSide::Server, SocketFrame::Close, message.payload.substr(0, 2)));
                    return;
                }
            }

            // Set waitingSince, so that CloseIdleConnection() can close websockets, too. Otherwise one player could keep all others out
            // with many of them.
            connection.waitingSince = Now();
            isOpen = ReceiveFromSocket(connection);
        }
    } catch (const SocketError& error) {
        WriteCloseFrame(connection, MakeCloseFrame(SocketSide::Server, error.code));
    }
}

// Receives data from the client of a websocket. Returns false if the connection has ended, or has to be closed: because the client has sent
// nothing for too long, or because the time for its answer to the server's close frame is over.
bool HttpServer::ReceiveFromSocket(Connection& connection) {
    double idleDeadline = IdleDeadline();
    while (true) {
        double closedSince = connection.closedSince;
        double deadline = closedSince != 0 ? closedSince + CloseAnswerSeconds : idleDeadline;
        double secondsLeft = deadline - Now();
        if (secondsLeft <= 0)
            return false;

        // Another thread may send a close frame during this wait, which makes the deadline earlier. So don't wait for longer at a time.
        if (WaitForData(connection.file, std::min(secondsLeft, CloseAnswerSeconds)))
            return Receive(connection, deadline);
    }
}

// Writes to a websocket, and closes the connection if that fails. Does nothing after a close frame: a client that ignores it must not
// receive anything more, such as the chat of a team that the player isn't in any longer.
void HttpServer::WriteFrame(Connection& connection, std::string_view frame, SlowClients slowClients) {
    std::lock_guard lock(connection.writing);
    if (connection.closedSince != 0)
        return;

    int flags = slowClients == SlowClients::AreClosed ? MSG_DONTWAIT : 0;
    if (!Write(connection, frame, flags))
        shutdown(connection.file, SHUT_RDWR);
}

// Writes the last frame of a websocket. Its thread then only waits for the client's answer.
void HttpServer::WriteCloseFrame(Connection& connection, std::string_view frame) {
    std::lock_guard lock(connection.writing);
    if (connection.closedSince != 0)
        return;

    connection.closedSince = Now();
    if (!Write(connection, frame, MSG_DONTWAIT))
        shutdown(connection.file, SHUT_RDWR);
}

template <class Use>
void HttpServer::ForEachSocket(std::string_view path, Use use) {
    std::lock_guard lock(_mutex);
    for (auto& connection : _connections) {
        bool isOpenSocket = !connection.isOver && !connection.socket.path.empty() && connection.closedSince == 0;
        if (isOpenSocket && (path.empty() || connection.socket.path == path))
            use(connection);
    }
}

void HttpServer::SendToSockets(std::string_view path, std::string_view text, SlowClients slowClients) {
    auto frame = MakeSocketFrame(SocketSide::Server, SocketFrame::Text, text);
    ForEachSocket(path, [&](Connection& connection) { WriteFrame(connection, frame, slowClients); });
}

void HttpServer::CloseSockets(std::string_view path, int code, int64_t listener) {
    ForEachSocket(path, [&](Connection& connection) {
        if (listener == 0 || listener == connection.socket.listener)
            WriteCloseFrame(connection, MakeCloseFrame(SocketSide::Server, code));
    });
}

int HttpServer::CountSockets(std::string_view path) {
    int count = 0;
    ForEachSocket(path, [&](Connection&) { ++count; });
    return count;
}

std::vector<HttpServer::SocketInfo> HttpServer::OpenSockets() {
    std::vector<SocketInfo> lines;
    ForEachSocket("", [&](Connection& connection) { lines.push_back(connection.socket); });
    return lines;
}
