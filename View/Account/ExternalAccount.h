#pragma once

#include "Model/User/UserModel.h"
#include "Services/Social/AccountLogin.h"

// An outside account (Facebook, Google) to which the player can link the game, in order to get it back on
// another device: how to log in and link, and the texts and events for it. Make it static: a login uses it until
// the end, which may come long after the screen that began it has been closed.
struct ExternalAccount {
    const char *failedEvent, *linkedEvent, *restoreQueryEvent, *restoredEvent;
    const char *olderGameTitle, *olderGameQuestion;  // keys for Words::Translate
    Answer<AccountLogin> (*logIn)();
    Answer<SignInResult> (*link)(std::string userId);

    // Calls `then` once. If the account already belongs to another game of the player, also asks whether to switch
    // to that game. `then` doesn't wait for the answer.
    void SignIn(Callback<SignInStatus> then) const;
};
