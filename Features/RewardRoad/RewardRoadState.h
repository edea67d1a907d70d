#pragma once

#include "Records/Rewards/Reward.h"
#include "Settings/Economy/ShopSettings.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A gift of the road. The tickets that come with it are only counted.
struct RewardRoadMilestone {
    int32_t index = 0;
    ::Reward reward, tickets;
    RECORD(RewardRoadMilestone, index, reward, tickets)
};

struct RewardRoadSettings {
    std::vector<Reward> grandPrize;  // for all tickets
    int32_t unlockLevel = 0;         // won levels
    std::vector<RewardRoadMilestone> milestones;
    ::UserSegment userSegment = ::UserSegment::All;
    RECORD(RewardRoadSettings, grandPrize, unlockLevel, milestones, userSegment)

    int32_t TicketsUpTo(int32_t index) const;  // with those of the gift there
    std::string FindFault() const;             // why nobody could walk on it; empty: all is well
};

// The server's word.
struct RewardRoad {
    int64_t id = 0, endTimestamp = 0;
    RewardRoadSettings settings;
    RECORD(RewardRoad, id, endTimestamp, settings)
};

// How far the player has come on it.
struct RewardRoadState {
    int64_t id = 0, endTimestamp = 0;
    int32_t currentMilestoneIndex = 0, tickets = 0;
    bool shown = false;
    int64_t lastShownTimestamp = 0;
    RECORD(RewardRoadState, id, endTimestamp, currentMilestoneIndex, tickets, shown, lastShownTimestamp)

    std::optional<RewardRoadSettings> settings;  // not saved

    int32_t MaxTickets() const { return settings ? settings->TicketsUpTo(INT32_MAX) : 0; }
    // Counted from the next one on; null behind the last.
    const RewardRoadMilestone* GetMilestoneToRelative(int relativeIndex) const;
};
