#include "Utility/Network/SocketFrames.h"

#include "Utility/Hash.h"

#include <optional>

namespace {
// Asks the system for each number instead of keeping a generator per thread, because connections still
// send close frames while the program ends, when thread_local objects no longer exist.
uint32_t DrawRandomNumber() { return static_cast<uint32_t>(DrawSecureNumber()); }

// Two values of the length in a frame that mean: the real length follows in 2 or 8 bytes.
constexpr int TwoByteLength = 126, EightByteLength = 127;

struct FrameHead {
    SocketFrame kind;
    bool isLast, isMasked;
    size_t size;  // of this head, without the mask
    uint64_t payloadSize;

    bool IsControl() const { return kind >= SocketFrame::Close; }
};

// Returns nothing if more bytes are needed. Throws if the frame is invalid.
std::optional<FrameHead> ReadFrameHead(std::string_view bytes, SocketSide sender) {
    if (bytes.size() < 2)
        return std::nullopt;
    auto byte = [&](size_t index) { return static_cast<uint8_t>(bytes[index]); };
    FrameHead head{.kind = static_cast<SocketFrame>(byte(0) & 15),
                   .isLast = (byte(0) & 0x80) != 0,
                   .isMasked = (byte(1) & 0x80) != 0,
                   .size = 2,
                   .payloadSize = byte(1) & 127u};

    bool hasExtensions = (byte(0) & 0x70) != 0;
    bool isUnknownKind = head.kind > SocketFrame::Pong || (head.kind > SocketFrame::Binary && !head.IsControl());
    bool mustBeMasked = sender == SocketSide::Client;
    if (hasExtensions || isUnknownKind || head.isMasked != mustBeMasked)
        throw SocketError(1002, "an invalid frame");

    if (head.payloadSize >= TwoByteLength) {
        head.size += head.payloadSize == TwoByteLength ? 2 : 8;
        if (bytes.size() < head.size)
            return std::nullopt;
        head.payloadSize = 0;
        for (size_t i = 2; i < head.size; ++i)
            head.payloadSize = head.payloadSize << 8 | byte(i);
    }
    return head;
}
}  // namespace

int SocketMessage::CloseCode() const {
    constexpr int NoCode = 1005;
    if (payload.size() < 2)
        return NoCode;
    return static_cast<uint8_t>(payload[0]) << 8 | static_cast<uint8_t>(payload[1]);
}

// Returns the bytes that send a payload over a WebSocket. The protocol demands that clients mask it: each byte is combined with one of four
// random bytes.
std::string MakeSocketFrame(SocketSide sender, SocketFrame kind, std::string_view payload) {
    constexpr int LastFrameBit = 0x80, MaskBit = 0x80;
    bool isMasked = sender == SocketSide::Client;
    int maskBit = isMasked ? MaskBit : 0;

    std::string frame;
    frame += static_cast<char>(LastFrameBit | static_cast<int>(kind));

    auto appendLength = [&](int byteCount) {  // the highest byte first
        for (int i = byteCount - 1; i >= 0; --i)
            frame += static_cast<char>(uint64_t{payload.size()} >> i * 8);
    };
    if (payload.size() < TwoByteLength) {
        frame += static_cast<char>(maskBit | static_cast<int>(payload.size()));
    } else if (payload.size() <= UINT16_MAX) {
        frame += static_cast<char>(maskBit | TwoByteLength);
        appendLength(2);
    } else {
        frame += static_cast<char>(maskBit | EightByteLength);
        appendLength(8);
    }
    if (!isMasked)
        return frame.append(payload);

    uint32_t randomNumber = DrawRandomNumber();
    char mask[4];
    for (int i = 0; i < 4; ++i)
        mask[i] = static_cast<char>(randomNumber >> i * 8);
    frame.append(mask, sizeof mask);
    for (size_t i = 0; i < payload.size(); ++i)
        frame += static_cast<char>(payload[i] ^ mask[i % 4]);
    return frame;
}

std::string MakeCloseFrame(SocketSide sender, int code) {
    const char payload[] = {static_cast<char>(code >> 8), static_cast<char>(code)};
    return MakeSocketFrame(sender, SocketFrame::Close, {payload, 2});
}

// Reads the next complete message, which may consist of several frames. Returns false if more bytes are needed. Throws if the data breaks
// the WebSocket protocol.
bool SocketReader::ReadNext(SocketMessage& message) {
    while (true) {
        auto bytes = std::string_view(_bytes).substr(_read);
        auto head = ReadFrameHead(bytes, _sender);
        if (!head)
            return false;

        constexpr uint64_t MaxControlPayload = 125;
        if (head->IsControl() && (!head->isLast || head->payloadSize > MaxControlPayload))
            throw SocketError(1002, "a control frame that is too long");
        // Check payloadSize alone first, because the sum could overflow.
        bool isTooLong =
            head->payloadSize > _maxBytes || (!head->IsControl() && _partialMessage.payload.size() + head->payloadSize > _maxBytes);
        if (isTooLong)
            throw SocketError(1009, "a message that is too long");

        size_t payloadStart = head->size + (head->isMasked ? 4 : 0);
        if (bytes.size() < payloadStart + head->payloadSize)
            return false;
        std::string payload(bytes.substr(payloadStart, head->payloadSize));
        if (head->isMasked) {
            auto mask = bytes.substr(head->size, 4);
            for (size_t i = 0; i < payload.size(); ++i)
                payload[i] ^= mask[i % 4];
        }
        _read += payloadStart + head->payloadSize;

        if (head->IsControl()) {  // may arrive between the frames of another message
            message = {head->kind, std::move(payload)};
            return true;
        }
        bool continuesMessage = head->kind == SocketFrame::Continuation;
        if (continuesMessage != _hasPartialMessage)
            throw SocketError(1002, "a message inside another");

        if (!continuesMessage)
            _partialMessage.kind = head->kind;
        _partialMessage.payload += payload;
        _hasPartialMessage = !head->isLast;
        if (head->isLast) {
            message = std::move(_partialMessage);
            _partialMessage = {};
            return true;
        }
    }
}

std::string MakeSocketKey() {
    uint8_t bytes[16];
    for (auto& byte : bytes)
        byte = static_cast<uint8_t>(DrawRandomNumber());
    return ToBase64(bytes, sizeof bytes);
}

std::string AnswerSocketKey(std::string_view key) {
    auto digest = Sha1(std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11");
    return ToBase64(digest.data(), digest.size());
}
