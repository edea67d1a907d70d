#pragma once

#include "Model/Competitions/Competition.h"

// A competition in which players take part with their team. Either the members collect something together, or teams play against each
// other. The model joins the competition by itself when the player enters a team, and after a won level if the player has seen the
// invitation. After a change of teams, the player's points count for the new team, too; the old team keeps them.
class TeamCompetition : public Competition {
public:
    using Competition::Competition;

    static bool HasTeam() { return User::Own && User::Own->GetProperGuild(); }
    bool CanJoin() const { return Stage() == CompetitionStage::Offered && HasTeam(); }
    void TryJoinIfNeeded();
    int32_t IndividualPoints() const { return CachedClientPoints(); }

    // Only members who have points get a prize for their place in the team.
    const CompetitionPrize* OwnPrize() const override { return IndividualPoints() > 0 ? Competition::OwnPrize() : nullptr; }

    Routine JoinEvent(int32_t initialPoints = 0) override;
    void Subscribe() override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

protected:
    void SetTeamRecord(std::optional<CompetitionRecord> newRecord);

    virtual int32_t PointsOf(const LevelFinishedArgs& args) const = 0;
    // Analytics event for a won level; logged once per level, however often the points are sent.
    virtual std::string_view WinEvent() const = 0;
    // Joins with all points so far. Returns how many of these points the server has counted.
    virtual Answer<int32_t> SendJoin(int32_t points) = 0;
    virtual Answer<bool> SendPoints(int32_t newPoints, int32_t total) = 0;  // returns whether the server has answered
    virtual void OnLeaveGuild() = 0;  // called when the player leaves the team, if there is a record

private:
    Routine SendPointsUntilAnswered(int32_t pointsOfLevel);

    RunningRoutine _joining, _resending;
};
