#include "Server/LoginChallenge.h"

#include "Records/Login/LoginProof.h"
#include "Utility/Hash.h"
#include "Utility/Log.h"
#include "Utility/SigningKey.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"

#include <algorithm>

const std::string& LoginChallenge::Current() {
    constexpr double Seconds = 300;
    double now = DeviceClock::SecondsSinceStart();
    if (now >= _end) {
        _current = MakeSecret();
        _end = now + Seconds;
    }
    return _current;
}

bool LoginChallenge::IsSigned(const IncomingRequest& login, std::string_view publicHost) {
    auto header = login.Header(LoginProof::SignatureHeader);  // the host and the signature, with a space between them
    auto host = header.substr(0, header.find(' '));
    auto signature = header.substr(std::min(host.size() + 1, header.size()));

    // Only players on this machine use a local address. For all others, nginx adds X-Forwarded-Host.
    bool isLocal = EqualsAnyCase(host, login.Header("Host")) && login.Header("X-Forwarded-Host").empty();
    if (!host.empty() && !isLocal && !EqualsAnyCase(host, publicHost)) {
        LogWarning(Compose("local server: refused a login at ", host.substr(0, 100), ". If this is its own name, start it with this name"));
        return false;
    }
    return SigningKey::IsSignedBy(login.Header(LoginProof::KeyHeader), LoginProof::TextToSign(host, Current()), signature);
}
