#pragma once

#include "Utility/Network/SocketFrames.h"

#include <atomic>
#include <condition_variable>
#include <list>
#include <mutex>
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

    std::string_view Header(std::string_view name) const;  // whatever its case; empty when there is none
};

struct OutgoingAnswer {
    int status = 200;
    std::vector<HeaderLine> headers;
    std::string body;
    double delay = 0;          // seconds
    bool isDropped = false;    // the connection ends before it
    bool isEndless = false;    // as if a broken server never stopped
};

// Answers HTTP and websockets on this machine only, a thread for each connection. Small, for a few players at a desk.
class HttpServer {
public:
    HttpServer(const HttpServer&) = delete;

    uint16_t Port() const { return _port; }

    // Every open websocket whose path is this one; all of them when it is empty.
    void SendToSockets(std::string_view path, std::string_view text);
    void CloseSockets(std::string_view path, int code, int64_t listener = 0);  // 0: whoever listens
    int CountSockets(std::string_view path);

    struct Line {
        std::string path;
        int64_t listener = 0;
    };
    std::vector<Line> OpenSockets();

protected:
    HttpServer() = default;
    ~HttpServer() { Stop(); }

    // Port 0: any free one. Whoever has nothing to say for so long is cut off, and strangers long before. With a login, only those
    // are heard who bring it. Throws when it can't listen.
    void Start(uint16_t port, double idleSeconds = 90, std::string_view login = {});
    void Stop();                // ends all connections; to be called before what answers is gone

    // Called from many threads at once.
    virtual OutgoingAnswer Answer(const IncomingRequest& request) = 0;
    virtual int64_t FindListener(const IncomingRequest& request) = 0;  // who wants to open a websocket; 0: nobody who may

    bool Sleep(double seconds);  // false when the server stops meanwhile

private:
    struct Connection {
        int file = -1;
        std::thread thread;
        Line socket;  // without a path: none
        std::string received;
        std::mutex writing;
        std::atomic<bool> isStranger = true;    // until the first request that is for us
        std::atomic<double> waitingSince = 0;  // for a request; 0: it isn't
        bool isOver = false;
    };

    void Accept();
    bool MakeRoom();
    void Serve(Connection& connection);
    void Refuse(Connection& connection, int status);
    bool ReadHead(Connection& connection, IncomingRequest& request);
    bool ReadBody(Connection& connection, IncomingRequest& request);
    bool Receive(Connection& connection, double due);
    double NextDue() const;
    bool IsForUs(const IncomingRequest& request) const;
    bool MayAsk(const IncomingRequest& request) const;
    bool Write(Connection& connection, std::string_view bytes);
    bool WriteAnswer(Connection& connection, const OutgoingAnswer& answer);
    void ServeSocket(Connection& connection, const IncomingRequest& request, int64_t listener);
    template <class Use>
    void ForSockets(std::string_view path, Use use);

    uint16_t _port = 0;
    double _idleSeconds = 0;
    std::string _loginHash;  // empty: everybody on this machine may ask
    int _listener = -1;
    std::thread _acceptor;
    std::mutex _mutex;
    std::condition_variable _stopped;
    bool _isStopping = false;
    std::list<Connection> _connections;
};
