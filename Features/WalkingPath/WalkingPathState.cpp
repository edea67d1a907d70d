#include "Features/WalkingPath/WalkingPathState.h"

#include "Utility/Random/Random.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

#include <algorithm>
#include <cmath>

bool WalkingPathState::IsExpired() const {
    int64_t endTimestamp = IsFinished() ? AvailableFrom() : GetEndTimestamp();
    return Id != 0 && GameTime::UtcNowTimestamp() > endTimestamp;
}

int64_t WalkingPathState::AvailableFrom() const { return FinishTimestamp + TimeUtil::ToMillisFromMin(Settings.delayBetweenEntries); }
int64_t WalkingPathState::GetEndTimestamp() const { return StartTimestamp + TimeUtil::ToMillisFromMin(Settings.questDurationHours * 60); }

int32_t WalkingPathState::GetRemainingUsers(bool includeLost) const {
    size_t others = RemainingUsers.size() + (includeLost ? LostUsers.size() : 0);
    return static_cast<int32_t>(others) * UsersMultiplier + 1;
}

const WalkingPathStageSettings* WalkingPathState::GetCurrentStage() const {
    auto& stages = Settings.stages;
    if (stages.empty())
        return nullptr;
    return Stage >= 0 && static_cast<size_t>(Stage) < stages.size() ? &stages[static_cast<size_t>(Stage)] : &stages.back();
}

// All players who reach the end share the prize.
Reward WalkingPathState::GetWinningReward() const {
    auto share = Settings.mainReward;
    int32_t winners = GetRemainingUsers(/*includeLost=*/false);
    share.Amount = static_cast<int32_t>(std::ceil(static_cast<float>(share.Amount) / static_cast<float>(winners)));
    return share;
}

// Moves on to the next stage, and lets some of the other players drop out of the run. The settings say which share of them may stay.
void WalkingPathState::PlayRound(FreeRandom& random) {
    Stage = std::min(Stage + 1, Settings.winsNeeded);

    int32_t stayingUsers = 0;
    auto round = static_cast<size_t>(Stage - 1);
    if (round < Settings.stages.size() && UsersMultiplier > 0) {
        auto& range = Settings.stages[round].winRange;
        auto min = static_cast<float>(range.min), max = static_cast<float>(range.max);
        float share = min + (max - min) * static_cast<float>(random.NextDouble());
        float usersInShare = std::nearbyint(share * static_cast<float>(RemainingUsers.size()));  // rounds halves to the even number
        // Each user may stand for several players. Then fewer users stay than the share says, and the settings need larger shares.
        stayingUsers = static_cast<int32_t>(usersInShare) / UsersMultiplier;
    }

    LostUsers.clear();
    while (!RemainingUsers.empty() && static_cast<int32_t>(RemainingUsers.size()) > stayingUsers) {
        auto loser = RemainingUsers.begin() + random.Range(0, static_cast<int32_t>(RemainingUsers.size()));
        LostUsers.push_back(std::move(*loser));
        RemainingUsers.erase(loser);
    }
    HasUpdate = true;
}

void WalkingPathState::OnShown() {
    HasUpdate = false;
    LostUsers.clear();
}
