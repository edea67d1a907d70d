#pragma once

#include "GameMechanics/Data/CardMasteryLevelInput.h"
#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A step of the event Favorite Color, with its gift.
struct CardMasteryMilestone {
    int32_t points = 0;  // from the previous step to this one
    ::Reward reward;
    RECORD(CardMasteryMilestone, points, reward)
};

struct CardMasterySettings {
    int32_t enabledFromLevel = 0;  // won levels
    CardColor targetColor = CardColor::Red;
    ::PointCountType pointCountType = ::PointCountType::RankCount;
    std::vector<CardMasteryMilestone> milestones;
    RECORD(CardMasterySettings, enabledFromLevel, targetColor, pointCountType, milestones)

    std::string FindFault() const;  // returns why the event can't be played; empty if it can
};

// The event as the server sends it.
struct CardMasteryMsg {
    CardMasterySettings cardMasterySettings;
    int64_t endTimestamp = 0, id = 0;
    RECORD(CardMasteryMsg, cardMasterySettings, endTimestamp, id)
};

struct CardMasteryProgress {
    int32_t CurrentPoints = 0;  // points towards the next step
    int32_t CurrentRewardIndex = 0;
    int32_t ReserverdPoints = 0;  // the part of CurrentPoints that the home screen hasn't shown yet
    RECORD(CardMasteryProgress, CurrentPoints, CurrentRewardIndex, ReserverdPoints)
};

// The event as it is saved for the player.
struct CardMastery {
    int64_t id = 0, endTimestamp = 0;
    CardMasteryProgress currentProgress;
    // Saved, unlike the settings of most events. So if the game is killed before it has given a gift, it can still give the
    // gift after the event's end.
    std::optional<CardMasterySettings> settings;
    RECORD(CardMastery, id, endTimestamp, currentProgress, settings)

    CardMastery AsSeen() const;  // without the points that the home screen hasn't shown yet
    const CardMasteryMilestone* NextMilestone() const;  // null after the last one
    const CardMasteryMilestone* AdvanceMilestone();  // returns the reached step, or null if there are too few points
};

inline void ApplySettings(CardMastery& mastery, const CardMasteryMsg& message) { mastery.settings = message.cardMasterySettings; }
inline int32_t UnlockLevelOf(const CardMasterySettings& settings) { return settings.enabledFromLevel; }

// Returns the sprite of the card that stands for the colour.
constexpr const char* GetCardMasteryTargetCard(CardColor colour) {
    return colour == CardColor::Red ? "card_treasury_red" : "card_treasury_black";
}
