#pragma once

#include "Server/HttpServer.h"

// The text that a device must sign at a login (see LoginProof). It changes every few minutes, so that an old signature is worth nothing.
class LoginChallenge {
public:
    const std::string& Current();
    // Whether the sender of this login has the private key that belongs to the public key in the request, and has signed it for this
    // server: for an address of this machine, or for its public host.
    bool IsSigned(const IncomingRequest& login, std::string_view publicHost);

private:
    std::string _current;
    double _end = 0;  // in DeviceClock::SecondsSinceStart
};
