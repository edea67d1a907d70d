#pragma once

#include "Records/Rewards/Reward.h"

#include <string_view>

// The gifts that a popup has given to the player but not shown yet. If the player closes the popup before it has shown them, they appear in
// a RewardsPopup:
//
//     _unseen.Add(gifts);    when they are credited
//     _unseen.MarkSeen();    for each, in the same order, once the player has seen it
//     _unseen.Show();        in OnClose
class UnseenGifts {
public:
    void Add(const Rewards& gifts) { _gifts.insert(_gifts.end(), gifts.begin(), gifts.end()); }
    void MarkSeen(size_t count = 1);
    void Show(std::string_view title = "reward_congrats");

private:
    Rewards _gifts;
};
