#pragma once

#include "Records/Rewards/Reward.h"

#include <string_view>

// What a popup has handed out and not yet shown. Closing it ends its show, but what is left in here then comes in a popup of its
// own:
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
