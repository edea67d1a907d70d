#pragma once

#include "Model/User/UserModel.h"

// Links the player's game to a Facebook account, so that the player can get it back on another device.
class FacebookSignIn {
public:
    // Calls `then` once. If the account is already linked to another game of the player, also asks whether to switch to that game, but
    // calls `then` without waiting for the answer.
    static void SignIn(Callback<SignInStatus> then);

    static int CoinsReward();
    static bool HasReward();  // true if the first visit to the game's Facebook page still pays coins
};
