#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Records/Competitions/CarRaceMessages.h"

// Five toy cars: each won level is a step, and the first three at the finish win. Then it is over for all.
class CarRaceModel final : public BaseModel<CarRaceModel, MatchedCompetition> {
public:
    using Lanes = std::vector<CarRaceLeaderboardUser>;  // all five; an empty one has a user without id

    CarRaceModel();

    bool IsFinished() const override { return IsRaceEnded(); }
    bool IsRaceEnded() const;
    const CompetitionPrize* OwnPrize() const override;  // not without arriving
    int32_t TargetLevel() const { return Race() ? Race()->targetLevel : 0; }
    bool HasArrived(const LeaderboardUser& user) const { return user.points >= TargetLevel(); }

    // Who drove in which lane when the player last looked, and who does now. Nobody changes lanes, and whoever is new takes a
    // free one.
    Lanes LastLanes() const;
    Lanes CurrentLanes() const;
    void KeepLanes() const;  // the player is looking

    Routine JoinEvent(int32_t initialPoints) override;
    Routine FetchLeaderboards() override;

    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    const CarRace* Race() const { return MessageOf<CarRace>(); }
    int64_t SeenId() const override { return Race() ? Race()->eventId : 0; }
    void UpdateEvent(CarRace race);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd) override;
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
