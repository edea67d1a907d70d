#pragma once

#include "Server/HttpServer.h"

struct LoginRequest;
struct RequestContext;

// The text that a device must sign at a login (see LoginProof). It changes every few minutes, so that an old signature is worth nothing.
class LoginChallenge {
public:
    const std::string& Current();
    // Whether the sender of this login has the private key that belongs to the public key in the request, and has signed it for this server:
    // for an address of this machine, or for its public host.
    bool IsSigned(const IncomingRequest& login, std::string_view publicHost);

private:
    std::string _current;
    double _end = 0;  // in DeviceClock::SecondsSinceStart
};

// The keys of the players' devices. They show who is logging in: the ids can be seen by everybody, in rankings and profiles. Only the hashes of
// the keys are stored.
namespace PlayerKeys {
// Whether the login comes from a device of this player. Stores its key if the player has none yet. Players without a key have registered with
// a version of the game, or of the server, that had no keys, or play at the server inside of their game.
bool IsPlayersDevice(RequestContext& context, int64_t userId, const LoginRequest& request);
// Whether the document in the request is a saved game of this player. This is no proof, because other servers have the document, too.
bool IsPlayersGame(RequestContext& context, int64_t userId, const LoginRequest& request);
// If others may join, the player's other devices can add keys of their own for half a year.
void Add(RequestContext& context, int64_t userId, bool mayOthersJoin);
// Returns the player with this key and this saved game, or 0. Several players may have used the device, and then have the same key.
int64_t FindPlayer(RequestContext& context, const LoginRequest& request);
}  // namespace PlayerKeys
