#pragma once

#include "Model/User/UserModel.h"

// Links the game to the player's Facebook account, which then leads back to it from any device.
class FacebookSignIn {
public:
    // One answer for each attempt. An account that belongs to an older game of the player's is asked about, and the answer
    // comes while the question is still on the screen.
    static void SignIn(Callback<SignInStatus> then);

    static int CoinsReward();
    static bool HasReward();  // for the first visit to our page
};
