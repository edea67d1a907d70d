#pragma once

#include "Model/User/UserModel.h"
#include "Services/Social/AccountLogin.h"

// Describes an account of another company, such as Facebook or Google: how to log in, how to link it to the player's game, and the texts
// and analytics events for this. A linked game can be restored on another device. Make the object static: a login may end long after the
// screen that started it was closed.
struct ExternalAccount {
    const char *failedEvent, *linkedEvent, *restoreQueryEvent, *restoredEvent;
    const char *olderGameTitle, *olderGameQuestion;  // keys for Words::Translate
    Answer<AccountLogin> (*logIn)();
    Answer<SignInResult> (*link)(std::string userId);

    // Logs in, links the account to the game, and calls `then` once. If the account is already linked to another game of the player, also
    // asks whether to switch to that game, but calls `then` without waiting for the answer.
    void SignIn(Callback<SignInStatus> then) const;
};
