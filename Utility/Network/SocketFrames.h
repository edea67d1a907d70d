#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// How messages travel over a websocket. The game and its local server speak with the same code.

enum class SocketFrame : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

struct SocketMessage {
    SocketFrame kind = SocketFrame::Text;
    std::string payload;

    int CloseCode() const;  // of a Close; 1005 when it names none
};

// The other side broke the rules; `code` is what to close the connection with.
class SocketError : public std::runtime_error {
public:
    SocketError(int code, const char* reason) : std::runtime_error(reason), code(code) {}
    int code;
};

enum class SocketSide : uint8_t { Client, Server };  // clients mask what they send, servers don't

std::string MakeSocketFrame(SocketSide sender, SocketFrame kind, std::string_view payload);
std::string MakeCloseFrame(SocketSide sender, int code);

// Puts the bytes of a connection together to whole messages.
class SocketReader {
public:
    explicit SocketReader(SocketSide sender, size_t mostBytes = 4u << 20) : _sender(sender), _mostBytes(mostBytes) {}
    void Add(std::string_view bytes) {
        _bytes.erase(0, std::exchange(_read, 0));
        _bytes += bytes;
    }
    bool Take(SocketMessage& message);  // false: more bytes are needed. Throws SocketError.

private:
    SocketSide _sender;
    size_t _mostBytes;
    std::string _bytes;
    size_t _read = 0;      // so many of them have become messages
    SocketMessage _begun;  // of which some frames have come
    bool _isBegun = false;
};

std::string MakeSocketKey();  // a new one for each handshake
std::string AnswerSocketKey(std::string_view key);
