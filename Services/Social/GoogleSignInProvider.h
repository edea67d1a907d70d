/*
 * Declares the login to a Google account, with the library hidden behind an interface that
 * OnInitialized hands over.
 */
#pragma once

#include "Engine/Routines/Routine.h"
#include "Services/Social/AccountLogin.h"

#include <memory>

// The interface to Google's library. A desktop has none.
class IGoogleSignIn {
public:
    virtual ~IGoogleSignIn() = default;
    // Must call `then` after a refusal or an error too, because SignIn waits until it has an
    // answer.
    virtual void LogIn(Callback<const AccountLogin&> then) = 0;
    virtual void LogOut() = 0;
};

class GoogleSignInProvider : public RoutineOwner {
public:
    static GoogleSignInProvider& Instance();
    void OnInitialized(std::unique_ptr<IGoogleSignIn> service) { _service = std::move(service); }
    bool IsInitialized() const { return _service != nullptr; }

    Answer<AccountLogin> SignIn();
    void Logout();

private:
    std::unique_ptr<IGoogleSignIn> _service;
};
