#pragma once

#include "Records/LiveEvents/MiniGameMilestone.h"

// The interface of events in which the player collects points for one milestone after the other. Screens use it to show the milestones.
class IMiniGame {
public:
    virtual int64_t GetEndTimestamp() const = 0;
    virtual std::string GetCurrencySpriteName() const = 0;
    virtual int GetCurrentPoints() const = 0;  // collected for the current milestone
    virtual int GetNextMilestonePoints() const = 0;
    virtual std::vector<MiniGameMilestone> GetMilestonesList() const = 0;  // in the order in which they are reached
    virtual int GetCurrentRewardIndex() const = 0;                         // index in GetMilestonesList()
    virtual std::string GetMilestoneChestImage(int myIndex) const { return "cup_reward_" + std::to_string(myIndex % 4 + 1); }
    virtual MiniGameMilestone GetCurrentMilestone() const = 0;
    virtual std::string GetTitle() const = 0;             // in the player's language
    virtual bool ForceShowExactOneReward() const = 0;  // a milestone with a single reward shows that reward instead of a chest

protected:
    ~IMiniGame() = default;
};
