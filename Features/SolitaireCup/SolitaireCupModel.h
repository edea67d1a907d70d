#pragma once

#include "Model/Competitions/Competition.h"
#include "Records/Competitions/SolitaireCupMessages.h"

// A cup of some days, of either kind. The first level that is won after the invitation joins it. Where wins in a row count more
// and more, a lost level begins anew.
class SolitaireCupModel final : public BaseModel<SolitaireCupModel, Competition> {
public:
    int32_t PrevScoreMultiplier = 1, CurrentScoreMultiplier = 1;  // of the last won level, and of the next one
    bool ClaimLifeReward = false;  // the last level joined, and its gift was given: home shows it

    SolitaireCupModel();

    bool IsScoreMultiplierCup() const { return Cup() && Cup()->cupType == CupType::ScoreMultiplier; }
    bool CanJoin() const { return HasActiveEvent() && UnlockLevel() < LastLevelWon(); }  // not with the level that unlocks it
    std::vector<int32_t> ScoreMultipliers() const { return Cup() ? Cup()->scoreMultipliers : std::vector<int32_t>(); }
    int32_t StartingMultiplier() const;
    std::optional<Reward> LifeReward() const { return Cup() ? Cup()->lifeReward : std::nullopt; }

    Routine JoinEvent(int32_t initialPoints) override;
    Routine FetchLeaderboards() override;

    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void OnForcedQuit() override;
    void ScheduleNotifications() override;

    bool ShouldSync(LiveEventSyncReason reason) const override;
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    const SolitaireCup* Cup() const { return MessageOf<SolitaireCup>(); }
    void UpdateCup(std::optional<SolitaireCup> newCup);
    Routine ScoreWin(int32_t points);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd);
    void EndStreakOfKilledLevel();
    Routine SendFinish(int64_t id, FinalPlace place) override;

    RunningRoutine _joining;
};
