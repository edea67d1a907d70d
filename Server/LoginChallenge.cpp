#include "Server/LoginChallenge.h"

#include "Records/Login/LoginProof.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"
#include "Utility/SigningKey.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"

#include <algorithm>

// Returns the text that devices must sign at a login. There is a new one every five minutes.
const std::string& LoginChallenge::Current() {
    constexpr double Seconds = 300;
    double now = DeviceClock::SecondsSinceStart();
    if (now >= _end) {
        _current = MakeSecret();
        _end = now + Seconds;
    }
    return _current;
}

// Returns whether the device has signed the login with its private key. The signature contains the name of the host at which the player
// wanted to log in. If it is another server, refuses the login: that server may have passed on the signature to log in here as the player.
bool LoginChallenge::IsSigned(const IncomingRequest& login, std::string_view publicHost) {
    auto header = login.Header(LoginProof::SignatureHeader);  // the host and the signature, with a space between them
    auto host = header.substr(0, header.find(' '));
    auto signature = header.substr(std::min(host.size() + 1, header.size()));

    // Players on this machine may log in at any local address, such as 127.0.0.1. Logins from outside come through nginx, which always adds
    // X-Forwarded-Host. So another server can't pretend to be local, whatever it sends as Host.
    bool isLocal = EqualsAnyCase(host, login.Header("Host")) && login.Header("X-Forwarded-Host").empty();
    bool namesHost = !host.empty();  // the first attempt has no signature yet: the device doesn't know the text to sign
    if (namesHost && !isLocal && !EqualsAnyCase(host, publicHost)) {
        LogWarning(Compose("local server: refused a login at ", host.substr(0, 100), ". If this is its own name, start it with this name"));
        return false;
    }
    return SigningKey::IsSignedBy(login.Header(LoginProof::KeyHeader), LoginProof::TextToSign(host, Current()), signature);
}
