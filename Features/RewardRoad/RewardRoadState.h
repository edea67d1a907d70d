#pragma once

#include "Records/Rewards/Reward.h"
#include "Settings/Economy/ShopSettings.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A gift of the road. The tickets are only counted and don't go into the wallet.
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

    int32_t CountTicketsUpTo(int32_t index) const;  // including the tickets of this gift
    std::string FindFault() const;                  // returns why the event can't be played; empty if it can
};

// The event as the server sends it.
struct RewardRoad {
    int64_t id = 0, endTimestamp = 0;
    RewardRoadSettings settings;
    RECORD(RewardRoad, id, endTimestamp, settings)
};

// The player's progress on the road.
struct RewardRoadState {
    int64_t id = 0, endTimestamp = 0;
    int32_t currentMilestoneIndex = 0, tickets = 0;
    bool shown = false;
    int64_t lastShownTimestamp = 0;
    RECORD(RewardRoadState, id, endTimestamp, currentMilestoneIndex, tickets, shown, lastShownTimestamp)

    std::optional<RewardRoadSettings> settings;  // not saved

    int32_t MaxTickets() const { return settings ? settings->CountTicketsUpTo(INT32_MAX) : 0; }
    // 0 is the next gift. Returns null after the last one.
    const RewardRoadMilestone* GetMilestoneToRelative(int relativeIndex) const;
};
