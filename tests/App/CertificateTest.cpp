#include "App/WithServer.h"

#include <csignal>
#include <cstdio>

namespace {
// A secure server with a certificate for `name`, issued by an authority of its own. The openssl command makes both.
class SecureServer {
public:
    SecureServer(const std::string& folder, const std::string& name) {
        auto command =
            "cd '" + folder + "' && " +
            "{ openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -days 2 -subj /CN=Ours -keyout ca.key -out ca.pem;"
            "  openssl req -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=" +
            name +
            " -keyout server.key -out server.csr;"
            "  echo subjectAltName=DNS:" +
            name +
            " > names;"
            "  openssl x509 -req -in server.csr -CA ca.pem -CAkey ca.key -days 2 -extfile names -out server.pem; } 2>/dev/null >&2;"
            "echo $$; exec openssl s_server -accept 0 -cert server.pem -key server.key -www 2>/dev/null";
        _output = popen(command.c_str(), "r");
        char line[256];
        while (_output && std::fgets(line, sizeof line, _output)) {
            std::string_view text(line);
            if (_process == 0)
                _process = std::atoi(line);
            else if (text.starts_with("ACCEPT")) {
                port = std::atoi(line + text.rfind(':') + 1);
                break;
            }
        }
    }
    ~SecureServer() {
        if (_process > 0)
            kill(_process, SIGTERM);
        if (_output)
            pclose(_output);
    }

    int port = 0;

private:
    FILE* _output = nullptr;
    pid_t _process = 0;
};
}  // namespace

TEST_F(HttpClient, RefusesCertificatesOfWrongHostOrUnknownIssuer) {
    struct Case {
        const char* name;
        bool knowsAuthority;
        TransportStatus status;
        const char* message;
    };
    for (auto [name, knowsAuthority, status, message] : {Case{"localhost", true, TransportStatus::Success, ""},
                                                         {"elsewhere.example", true, TransportStatus::TrustFailure, "subject name"},
                                                         {"localhost", false, TransportStatus::TrustFailure, "issuer"}}) {
        auto place = folder + "/" + name;  // a new folder, because certificates are cached by the path of their file
        std::filesystem::create_directories(place);
        SecureServer secure(place, name);
        if (secure.port == 0)
            GTEST_SKIP() << "the openssl command is missing";
        Http::SetCertificateAuthorities(knowsAuthority ? place + "/ca.pem" : "");
        HttpAnswer answer;
        struct Owner : RoutineOwner {
        } owner;
        auto routine = owner.StartRoutine(
            [&]() -> Routine { answer = co_await Http::Send({.url = "https://localhost:" + std::to_string(secure.port) + "/"}); });
        StepUntil([&] { return !routine.IsRunning(); });
        EXPECT_EQ(NameOf(answer.transport), NameOf(status)) << name << ": " << answer.message;
        EXPECT_NE(answer.message.find(message), std::string::npos) << answer.message;
    }
    Http::SetCertificateAuthorities("");
}
