#pragma once

#include "GameMechanics/Data/CardMasteryLevelInput.h"
#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A step on the way, and its gift.
struct CardMasteryMilestone {
    int32_t points = 0;  // counted from the step before
    ::Reward reward;
    RECORD(CardMasteryMilestone, points, reward)
};

struct CardMasterySettings {
    int32_t enabledFromLevel = 0;  // won levels
    CardColor targetColor = CardColor::Red;
    ::PointCountType pointCountType = ::PointCountType::RankCount;
    std::vector<CardMasteryMilestone> milestones;
    RECORD(CardMasterySettings, enabledFromLevel, targetColor, pointCountType, milestones)

    std::string FindFault() const;  // why nobody could get anywhere; empty: all is well
};

// The server's word.
struct CardMasteryMsg {
    CardMasterySettings cardMasterySettings;
    int64_t endTimestamp = 0, id = 0;
    RECORD(CardMasteryMsg, cardMasterySettings, endTimestamp, id)
};

struct CardMasteryProgress {
    int32_t CurrentPoints = 0;  // towards the next step
    int32_t CurrentRewardIndex = 0;
    int32_t ReserverdPoints = 0;  // of these, what home hasn't shown yet
    RECORD(CardMasteryProgress, CurrentPoints, CurrentRewardIndex, ReserverdPoints)
};

struct CardMastery {
    int64_t id = 0, endTimestamp = 0;
    CardMasteryProgress currentProgress;
    std::optional<CardMasterySettings> settings;  // saved, too: whoever was cut off gets a gift that was reached also after the end
    RECORD(CardMastery, id, endTimestamp, currentProgress, settings)

    CardMastery AsSeen() const;                         // without the points that home hasn't shown yet
    const CardMasteryMilestone* NextMilestone() const;  // null behind the last
    // Takes the next step if the points reach it. What is left of them counts for the one after.
    const CardMasteryMilestone* PassMilestone();
};

inline void TakeSettings(CardMastery& held, const CardMasteryMsg& message) { held.settings = message.cardMasterySettings; }

// The card that stands for the colour, wherever it is shown.
constexpr const char* GetCardMasteryTargetCard(CardColor colour) {
    return colour == CardColor::Red ? "card_treasury_red" : "card_treasury_black";
}
