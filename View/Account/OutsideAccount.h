#pragma once

#include "Model/User/UserModel.h"
#include "Services/Social/AccountLogin.h"

// An account that leads back to the player's game from any device: how one logs in there, and what is said about it. They are constants: a
// login may end long after its screen.
struct OutsideAccount {
    const char *failedEvent, *linkedEvent, *restoreQueryEvent, *restoredEvent;
    const char *olderGameTitle, *olderGameQuestion;  // terms
    Answer<AccountLogin> (*logIn)();
    Answer<SignInResult> (*link)(std::string userId);

    // One answer for each attempt. An account that belongs to an older game of the player's is asked about, and the answer
    // comes while the question is still on the screen.
    void SignIn(Callback<SignInStatus> then) const;
};
