#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Records/Competitions/CarRaceMessages.h"

// The Toy Race: a race of five players in toy cars. Each won level moves the player's car one step. The race is over for all players
// when the first three have arrived, and these three win.
class CarRaceModel final : public BaseModel<CarRaceModel, MatchedCompetition> {
public:
    using Lanes = std::vector<CarRaceLeaderboardUser>;  // always five; in an empty lane, the user's id is 0

    CarRaceModel();

    bool IsFinished() const override { return IsRaceEnded(); }
    bool IsRaceEnded() const;
    const CompetitionPrize* OwnPrize() const override;  // null for a player who hasn't arrived
    int32_t TargetLevel() const { return Race() ? Race()->targetLevel : 0; }
    bool HasArrived(const LeaderboardUser& user) const { return user.points >= TargetLevel(); }

    // The players in the lanes: when this player last looked at the race, and now. Players keep their lanes, new ones get free lanes.
    Lanes LastLanes() const;
    Lanes CurrentLanes() const;
    void SaveLanes() const;  // saves CurrentLanes as LastLanes, each time the player looks at the race

    Routine JoinEvent(int32_t initialPoints) override;
    Routine FetchLeaderboards() override;

    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    const CarRace* Race() const { return MessageAs<CarRace>(); }
    int64_t SeenId() const override { return Race() ? Race()->eventId : 0; }
    void UpdateEvent(CarRace race);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd) override;
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
