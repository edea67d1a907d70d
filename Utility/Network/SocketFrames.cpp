#include "Utility/Network/SocketFrames.h"

#include "Utility/Hash.h"

#include <random>

namespace {
// Asks the device for each number instead of keeping a generator per thread, because connections still
// send close frames while the program ends, when thread_local objects no longer exist.
uint32_t Draw() { return std::random_device()(); }
}  // namespace

int SocketMessage::CloseCode() const {
    return payload.size() < 2 ? 1005 : static_cast<uint8_t>(payload[0]) << 8 | static_cast<uint8_t>(payload[1]);
}

std::string MakeSocketFrame(SocketSide sender, SocketFrame kind, std::string_view payload) {
    std::string frame;
    frame += static_cast<char>(0x80 | static_cast<int>(kind));
    int maskBit = sender == SocketSide::Client ? 0x80 : 0;
    auto appendLength = [&](int bytes) {
        for (int shift = (bytes - 1) * 8; shift >= 0; shift -= 8)
            frame += static_cast<char>(uint64_t{payload.size()} >> shift);
    };
    if (payload.size() < 126) {
        frame += static_cast<char>(maskBit | static_cast<int>(payload.size()));
    } else if (payload.size() < 65536) {
        frame += static_cast<char>(maskBit | 126);
        appendLength(2);
    } else {
        frame += static_cast<char>(maskBit | 127);
        appendLength(8);
    }
    if (!maskBit)
        return frame.append(payload);
    uint32_t mask = Draw();
    for (int i = 0; i < 4; ++i)
        frame += static_cast<char>(mask >> i * 8);
    for (size_t i = 0; i < payload.size(); ++i)
        frame += static_cast<char>(payload[i] ^ static_cast<char>(mask >> i % 4 * 8));
    return frame;
}

std::string MakeCloseFrame(SocketSide sender, int code) {
    const char payload[] = {static_cast<char>(code >> 8), static_cast<char>(code)};
    return MakeSocketFrame(sender, SocketFrame::Close, {payload, 2});
}

bool SocketReader::Take(SocketMessage& message) {
    for (;;) {
        auto bytes = std::string_view(_bytes).substr(_read);
        auto byte = [&](size_t index) { return static_cast<uint8_t>(bytes[index]); };
        if (bytes.size() < 2)
            return false;
        bool isLast = byte(0) & 0x80, isMasked = byte(1) & 0x80;
        auto kind = static_cast<SocketFrame>(byte(0) & 15);
        bool isControl = kind >= SocketFrame::Close;
        if (byte(0) & 0x70 || isMasked != (_sender == SocketSide::Client) || kind > SocketFrame::Pong ||
            (kind > SocketFrame::Binary && !isControl))
            throw SocketError(1002, "an invalid frame");

        size_t start = 2;
        uint64_t length = byte(1) & 127;
        if (length >= 126) {
            start += length == 126 ? 2 : 8;
            if (bytes.size() < start)
                return false;
            length = 0;
            for (size_t i = 2; i < start; ++i)
                length = length << 8 | byte(i);
        }
        if (isControl && (!isLast || length > 125))
            throw SocketError(1002, "a control frame that is too long");
        if (length > _mostBytes || (!isControl && _begun.payload.size() + length > _mostBytes))
            throw SocketError(1009, "a message that is too long");
        size_t mask = start;
        start += isMasked ? 4 : 0;
        if (bytes.size() < start + length)
            return false;

        std::string payload(bytes.substr(start, length));
        if (isMasked)
            for (size_t i = 0; i < payload.size(); ++i)
                payload[i] ^= bytes[mask + i % 4];
        _read += start + length;
        if (isControl) {
            message = {kind, std::move(payload)};
            return true;
        }
        if (_isBegun != (kind == SocketFrame::Continuation))
            throw SocketError(1002, "a message inside another");
        if (!_isBegun)
            _begun.kind = kind;
        _begun.payload += payload;
        _isBegun = !isLast;
        if (isLast) {
            message = std::move(_begun);
            _begun = {};
            return true;
        }
    }
}

std::string MakeSocketKey() {
    uint8_t bytes[16];
    for (auto& byte : bytes)
        byte = static_cast<uint8_t>(Draw());
    return ToBase64(bytes, sizeof bytes);
}

std::string AnswerSocketKey(std::string_view key) {
    auto digest = Sha1(std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11");
    return ToBase64(digest.data(), digest.size());
}
