#pragma once

#include "Model/Competitions/Competition.h"
#include "Records/Competitions/SolitaireCupMessages.h"

// A competition that lasts some days. The player joins it with the first won level after the invitation. There are two kinds: the normal
// cup, and the streak cup, where each win in a row counts more than the one before, until a level is lost.
class SolitaireCupModel final : public BaseModel<SolitaireCupModel, Competition> {
public:
    int32_t PrevScoreMultiplier = 1, CurrentScoreMultiplier = 1;  // of the last won level, and of the next one
    // With the last level, the player has joined the cup and got LifeReward(), which the home screen still has to show.
    bool ClaimLifeReward = false;

    SolitaireCupModel();

    bool IsScoreMultiplierCup() const { return Cup() && Cup()->cupType == CupType::ScoreMultiplier; }
    bool CanJoin() const { return HasActiveEvent() && UnlockLevel() < LastLevelWon(); }  // one level after the unlock level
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
    const SolitaireCup* Cup() const { return MessageAs<SolitaireCup>(); }
    void UpdateCup(std::optional<SolitaireCup> newCup);
    Routine AddPointsOfWonLevel(int32_t points);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd);
    void EndStreak();
    void EndStreakOfKilledLevel();
    Routine SendFinish(int64_t id, FinalPlace place) override;

    RunningRoutine _joining;
};
