#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A stage of the event, shown as a house in the clouds. The player reaches it with `streak` wins in a row.
struct ZoveduzAdivevStreakStage {
    int32_t id = 0, streak = 0;
    std::vector<Reward> reward;
    RECORD(ZoveduzAdivevStreakStage, id, streak, reward)
};

struct ZoveduzAdivevSettings {
    int32_t unlockLevel = 0, previewLevel = 0;  // won levels
    std::vector<ZoveduzAdivevStreakStage> stages;  // the lowest first
    RECORD(ZoveduzAdivevSettings, unlockLevel, previewLevel, stages)

    std::string FindFault() const;  // returns why the event can't be played; empty if it can
};

// The event as the server sends it.
struct ZoveduzAdivevMsg {
    int64_t endTimestamp = 0, id = 0;
    ZoveduzAdivevSettings settings;
    RECORD(ZoveduzAdivevMsg, endTimestamp, id, settings)
};

// The change of the streak that the popup animates when it opens next.
struct ZoveduzAdivevPopupShownState {
    int32_t streakAnimationStart = 0, streakAnimationEnd = 0;
    int64_t lastShownTimestamp = 0;
    RECORD(ZoveduzAdivevPopupShownState, streakAnimationStart, streakAnimationEnd, lastShownTimestamp)

    bool ShouldShowPopup() const;  // the player hasn't opened the popup for four days
};

struct ZoveduzAdivevState {
    int64_t id = 0, endTimestamp = 0;
    int32_t currentStreak = 0;
    bool hasJoined = false;
    ZoveduzAdivevPopupShownState popupShownState;
    std::optional<ZoveduzAdivevSettings> settings;
    std::vector<int32_t> stagesClaimed;
    RECORD(ZoveduzAdivevState, id, endTimestamp, currentStreak, hasJoined, popupShownState, settings, stagesClaimed)

    const std::vector<ZoveduzAdivevStreakStage>& Stages() const { return settings->stages; }
    int32_t CurrentStage() const;  // index of the first stage that isn't reached yet, or of the last stage
    int32_t CurrentStageStreakGoal() const { return Stages()[static_cast<size_t>(CurrentStage())].streak; }
    int32_t PreviousStageStreakGoal() const;  // the streak after a lost level
    bool ReachedTheEnd() const { return currentStreak >= Stages().back().streak; }
    bool CanLoseStreakInEvent() const { return !ReachedTheEnd() && currentStreak > PreviousStageStreakGoal(); }
    bool IsClaimed(const ZoveduzAdivevStreakStage& stage) const;
    bool CanClaim(const ZoveduzAdivevStreakStage& stage) const { return currentStreak >= stage.streak && !IsClaimed(stage); }
    int32_t ClaimableCount() const;
    bool AllRewardsClaimed() const;
    bool DidNotSeeStreakChange() const { return popupShownState.streakAnimationStart != popupShownState.streakAnimationEnd; }

    void Win();
    void Lose();
};
