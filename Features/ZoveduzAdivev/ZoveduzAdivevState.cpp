#include "Features/ZoveduzAdivev/ZoveduzAdivevState.h"

#include "Utility/Contains.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <cstdlib>

std::string ZoveduzAdivevSettings::FindFault() const {
    int32_t previousStreak = 0;
    for (auto& stage : stages) {
        if (stage.streak <= previousStreak || stage.reward.empty())
            return "the streaks of its stages don't increase, or a stage has no reward";
        previousStreak = stage.streak;
    }
    return stages.empty() ? "it has no stages" : "";
}

bool ZoveduzAdivevPopupShownState::ShouldShowPopup() const {
    constexpr int64_t FourDays = 4 * Millis::Day;
    return std::abs(GameTime::UtcNowTimestamp() - lastShownTimestamp) >= FourDays;
}

int32_t ZoveduzAdivevState::CurrentStage() const {
    auto& stages = Stages();
    auto next = std::find_if(stages.begin(), stages.end(), [&](auto& stage) { return stage.streak > currentStreak; });
    if (next == stages.end())  // after the last stage, the player stays in it
        --next;
    return static_cast<int32_t>(next - stages.begin());
}

int32_t ZoveduzAdivevState::PreviousStageStreakGoal() const {
    int32_t stage = CurrentStage();
    return stage == 0 ? 0 : Stages()[static_cast<size_t>(stage) - 1].streak;
}

bool ZoveduzAdivevState::IsClaimed(const ZoveduzAdivevStreakStage& stage) const { return Contains(stagesClaimed, stage.id); }

int32_t ZoveduzAdivevState::ClaimableCount() const {
    return static_cast<int32_t>(std::count_if(Stages().begin(), Stages().end(), [&](auto& stage) { return CanClaim(stage); }));
}

bool ZoveduzAdivevState::AllRewardsClaimed() const {
    return std::all_of(Stages().begin(), Stages().end(), [&](auto& stage) { return IsClaimed(stage); });
}

void ZoveduzAdivevState::Win() {
    if (ReachedTheEnd())
        return;
    ++currentStreak;
    popupShownState.streakAnimationEnd = currentStreak;
}

// After a lost level, the player is back at the last reached stage. When the popup opens next, it shows this change.
void ZoveduzAdivevState::Lose() {
    if (!CanLoseStreakInEvent())
        return;

    currentStreak = PreviousStageStreakGoal();
    auto& shown = popupShownState;
    if (currentStreak != shown.streakAnimationEnd)
        shown = {shown.streakAnimationEnd, currentStreak, shown.lastShownTimestamp};
}
