#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Records/Competitions/CarRaceMessages.h"

// The Toy Race: a race of five toy cars. Each won level is a step. The race is over for all when the first three
// have arrived, and these three win.
class CarRaceModel final : public BaseModel<CarRaceModel, MatchedCompetition> {
public:
    using Lanes = std::vector<CarRaceLeaderboardUser>;  // always five; an empty lane has a user without an id

    CarRaceModel();

    bool IsFinished() const override { return IsRaceEnded(); }
    bool IsRaceEnded() const;
    const CompetitionPrize* OwnPrize() const override;  // null for a player who hasn't arrived
    int32_t TargetLevel() const { return Race() ? Race()->targetLevel : 0; }
    bool HasArrived(const LeaderboardUser& user) const { return user.points >= TargetLevel(); }

    // The players in the lanes, when this player last looked and now. A car never changes its lane, and a new one gets a free lane.
    Lanes LastLanes() const;
    Lanes CurrentLanes() const;
    void KeepLanes() const;  // called when the player looks at the race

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
