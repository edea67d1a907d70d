#pragma once

#include "Utility/Network/SocketFrames.h"

#include <atomic>
#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <semaphore>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

struct HeaderLine {
    std::string name, value;
};

struct IncomingRequest {
    std::string method, path, body;
    std::vector<HeaderLine> headers;

    std::string_view Header(std::string_view name) const;  // ignores upper and lower case; empty if there is no such header
};

struct OutgoingAnswer {
    int status = 200;
    std::vector<HeaderLine> headers;
    std::string body;
    double delay = 0;        // in seconds
    bool isDropped = false;  // closes the connection before the answer is complete
    bool isEndless = false;  // sends data without end, like a broken server
};

// A small HTTP and websocket server for a few players. Accepts only connections from this machine, and uses a thread for each.
class HttpServer {
public:
    HttpServer(const HttpServer&) = delete;

    uint16_t Port() const { return _port; }

    // What to do with a client that hasn't read earlier messages, if the next one doesn't fit into the connection any more.
    enum class SlowClients {
        DelayOthers,  // wait for the client; close its connection if it reads nothing for ten seconds
        AreClosed
    };

    // These functions affect all open websockets with this path, or all open websockets if the path is empty. A websocket is no longer open
    // once the server has sent a close frame: it gets no further messages, and its connection ends soon even if the client doesn't answer.
    void SendToSockets(std::string_view path, std::string_view text, SlowClients slowClients = SlowClients::DelayOthers);
    void CloseSockets(std::string_view path, int code, int64_t listener = 0);  // listener: id of a player, or 0 for all players
    int CountSockets(std::string_view path);

    struct SocketInfo {
        std::string path;
        int64_t listener = 0;
    };
    std::vector<SocketInfo> OpenSockets();

protected:
    HttpServer() = default;
    ~HttpServer() { Stop(); }

    // Listens on the port, or on any free one if it is 0. Closes a connection after idleSeconds without a request, and much sooner if
    // its sender isn't known. If a login is given, refuses requests without it. Throws if the port can't be opened.
    void Start(uint16_t port, double idleSeconds = 90, std::string_view login = {});
    void Stop();  // ends all connections; call it before the members that Answer() uses are destroyed

    // These functions are called from several threads at the same time.
    //
    // KnowsSender() says whether the request comes from a player or from the server's own game. Others may only send short requests, and
    // their connections are the first to be closed if there are too many.
    virtual bool KnowsSender(const IncomingRequest& request) { return true; }
    virtual OutgoingAnswer Answer(const IncomingRequest& request) = 0;
    // Returns the id of the player who opens a websocket, or 0 to refuse it.
    virtual int64_t FindListener(const IncomingRequest& request) = 0;

    bool Sleep(double seconds);  // returns false if the server stops in the meantime

private:
    struct Connection {
        int file = -1;
        std::thread thread;
        SocketInfo socket;  // has no path if the connection isn't a websocket
        std::string received;
        std::mutex writing;
        std::atomic<bool> isUnverified = true;  // until a request comes from a known sender
        std::atomic<double> waitingSince = 0;  // since when the connection has been waiting for a request; 0 if it isn't waiting
        std::atomic<double> closedSince = 0;  // when the server sent a close frame to the websocket; 0 if it hasn't sent one
        bool isOver = false;
    };

    // Only four large bodies may be in memory at the same time. A request with one needs a Turn until it is answered.
    using Turns = std::counting_semaphore<4>;
    struct ReleaseTurn {
        void operator()(Turns* turns) const { turns->release(); }
    };
    using Turn = std::unique_ptr<Turns, ReleaseTurn>;

    void Accept();
    void AddConnection(int file);
    bool CloseIdleConnection();
    void Serve(Connection& connection);
    bool ServeRequest(Connection& connection);
    void Refuse(Connection& connection, int status);
    Turn AwaitTurn(const Connection& connection);
    bool ReadHead(Connection& connection, IncomingRequest& request);
    bool ReadBody(Connection& connection, IncomingRequest& request, size_t length);
    bool Receive(Connection& connection, double deadline);
    double IdleDeadline() const;
    bool HasLocalHost(const IncomingRequest& request) const;
    bool IsAuthorized(const IncomingRequest& request) const;
    bool Write(Connection& connection, std::string_view bytes, int flags = 0);  // flags for send()
    bool WriteAnswer(Connection& connection, const OutgoingAnswer& answer);
    void WriteFrame(Connection& connection, std::string_view frame, SlowClients slowClients = SlowClients::AreClosed);
    void WriteCloseFrame(Connection& connection, std::string_view frame);
    void ServeSocket(Connection& connection, const IncomingRequest& request, int64_t listener);
    bool ReceiveFromSocket(Connection& connection);
    template <class Use>
    void ForEachSocket(std::string_view path, Use use);

    uint16_t _port = 0;
    double _idleSeconds = 0;
    std::string _loginHash;  // hash of the login; empty if every program on this machine can send requests
    int _listeningSocket = -1;
    std::thread _acceptor;
    Turns _turns{4};
    std::mutex _mutex;
    std::condition_variable _stopped;
    bool _isStopping = false;
    std::list<Connection> _connections;
};
