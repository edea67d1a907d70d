#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// Encodes and decodes WebSocket messages. Used by the game and by the local game server.

enum class SocketFrame : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

struct SocketMessage {
    SocketFrame kind = SocketFrame::Text;
    std::string payload;

    int CloseCode() const;  // the code in a Close message; 1005 if there is none
};

// Thrown if the other side has violated the protocol. Catch it and close the connection with `code`.
class SocketError : public std::runtime_error {
public:
    SocketError(int code, const char* reason) : std::runtime_error(reason), code(code) {}
    int code;
};

enum class SocketSide : uint8_t { Client, Server };  // only clients mask their frames

std::string MakeSocketFrame(SocketSide sender, SocketFrame kind, std::string_view payload);
std::string MakeCloseFrame(SocketSide sender, int code);

// Joins the received bytes into complete messages.
class SocketReader {
public:
    explicit SocketReader(SocketSide sender, size_t maxBytes = 4u << 20) : _sender(sender), _maxBytes(maxBytes) {}
    void Add(std::string_view bytes) {
        _bytes.erase(0, std::exchange(_read, 0));
        _bytes += bytes;
    }
    // Returns the next complete message, or false if more bytes are needed. Throws SocketError.
    bool ReadNext(SocketMessage& message);

private:
    SocketSide _sender;
    size_t _maxBytes;
    std::string _bytes;
    size_t _read = 0;      // bytes that have been decoded
    SocketMessage _partialMessage;  // its last frame is still missing
    bool _hasPartialMessage = false;
};

std::string MakeSocketKey();  // a new random key for each handshake
std::string AnswerSocketKey(std::string_view key);
