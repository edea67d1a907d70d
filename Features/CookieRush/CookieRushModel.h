#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Records/Competitions/CookieRushMessages.h"

// An hour of the player's own, with unlimited lives: full streaks in won levels bring cookies.
class CookieRushModel final : public BaseModel<CookieRushModel, MatchedCompetition> {
public:
    bool ClaimLifeReward = false;  // the player has just joined, and its gift was given: home shows it

    CookieRushModel();

    std::optional<Reward> LifeReward() const { return Rush() ? Rush()->lifeReward : std::nullopt; }
    int32_t EventDuration() const { return Rush() ? Rush()->competitionDurationInHours : 1; }  // hours

    Routine JoinEvent(int32_t initialPoints) override;
    Routine FetchLeaderboards() override;

    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

    void OnSyncResponse(const LiveEventSyncResponse& response) override { UpdateEvent(response.Find<CookieRush>("cookieRush")); }

private:
    const CookieRush* Rush() const { return MessageOf<CookieRush>(); }
    int64_t SeenId() const override { return Rush() ? Rush()->eventEndTimestamp : 0; }  // it has no id before one joins
    void UpdateEvent(std::optional<CookieRush> newRush);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd) override;
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
