#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Records/Competitions/CookieRushMessages.h"

// A short competition that starts when the player joins, with unlimited lives. The points are cookies. In a won level, the player gets
// them for each full streak: enough cards played in a row, without drawing from the stock.
class CookieRushModel final : public BaseModel<CookieRushModel, MatchedCompetition> {
public:
    bool ClaimLifeReward = false;  // the player has just joined and got LifeReward(), which the home screen still has to show

    CookieRushModel();

    std::optional<Reward> LifeReward() const { return Rush() ? Rush()->lifeReward : std::nullopt; }
    int32_t EventDuration() const { return Rush() ? Rush()->competitionDurationInHours : 1; }  // in hours

    Routine JoinEvent(int32_t initialPoints) override;
    Routine FetchLeaderboards() override;

    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

    void OnSyncResponse(const LiveEventSyncResponse& response) override { UpdateEvent(response.Find<CookieRush>("cookieRush")); }

private:
    const CookieRush* Rush() const { return MessageAs<CookieRush>(); }
    // Returns the end time, because there is no id before the player has joined.
    int64_t SeenId() const override { return Rush() ? Rush()->eventEndTimestamp : 0; }
    void UpdateEvent(std::optional<CookieRush> newRush);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd) override;
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
