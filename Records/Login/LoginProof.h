#pragma once

#include "Utility/Log.h"

// How a device proves at a login that it belongs to the player. The request contains the player's public key. If the server needs a proof,
// it answers with status 401 and a challenge, which changes every few minutes. The device repeats the request with a signature.
namespace LoginProof {
constexpr std::string_view KeyHeader = "X-PLAYER-KEY";
constexpr std::string_view ChallengeHeader = "X-CHALLENGE";
constexpr std::string_view SignatureHeader = "X-PLAYER-SIGNATURE";  // "HOST SIGNATURE"; the host as in the address that the game uses

// Returns the text to sign. The host is part of it, so that a server can't use the signature at another one.
inline std::string TextToSign(std::string_view host, std::string_view challenge) { return Compose("login at ", host, ' ', challenge); }
}  // namespace LoginProof
