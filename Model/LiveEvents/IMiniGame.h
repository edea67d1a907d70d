#pragma once

#include "Records/LiveEvents/MiniGameMilestone.h"

// A game or an offer whose players collect points for one milestone after the other. Screens show the track of any of them
// by this alone.
class IMiniGame {
public:
    virtual int64_t GetEndTimestamp() const = 0;
    virtual std::string GetCurrencySpriteName() const = 0;
    virtual int GetCurrentPoints() const = 0;  // towards the current milestone
    virtual int GetNextMilestonePoints() const = 0;
    virtual std::vector<MiniGameMilestone> GetMilestonesList() const = 0;  // the first one first
    virtual int GetCurrentRewardIndex() const = 0;                         // in that list
    virtual std::string GetMilestoneChestImage(int myIndex) const { return "cup_reward_" + std::to_string(myIndex % 4 + 1); }
    virtual MiniGameMilestone GetCurrentMilestone() const = 0;
    virtual std::string GetTitle() const = 0;             // in the player's language
    virtual bool ForceShowExactOneReward() const = 0;  // a milestone with a single gift shows that instead of a chest

protected:
    ~IMiniGame() = default;
};
