/*
 * Turns the callback of Google's library into an answer that a coroutine can await; without the
 * library, a login returns an empty result at once.
 */
#include "Services/Social/GoogleSignInProvider.h"

#include <optional>

GoogleSignInProvider& GoogleSignInProvider::Instance() {
    static auto& instance = *new GoogleSignInProvider;
    return instance;
}

Answer<AccountLogin> GoogleSignInProvider::SignIn() {
    if (!_service)
        co_return AccountLogin();
    auto answer = std::make_shared<std::optional<AccountLogin>>();  // shared, because the answer may come after this coroutine has ended
    _service->LogIn({*this, [answer](const AccountLogin& login) { *answer = login; }});
    // Checks the shared answer until the callback has filled it.
    co_await Until([answer] { return answer->has_value(); });
    co_return **answer;
}

void GoogleSignInProvider::Logout() {
    if (_service)
        _service->LogOut();
}
