#pragma once

#include "Model/Competitions/Competition.h"

// A competition in which players take part with their team: they wind yarn together, or fight others. Whoever was invited joins
// as soon as there is a team. The own points go along to the next team; the one before keeps what was won for it.
class TeamCompetition : public Competition {
public:
    using Competition::Competition;

    static bool HasTeam() { return User::Own && User::Own->GetProperGuild(); }
    bool CanJoin() const { return Stage() == CompetitionStage::Offered && HasTeam(); }
    void TryJoinIfNeeded();
    int32_t IndividualPoints() const { return CachedClientPoints(); }

    // Only those who have helped get something for their place in the team.
    const CompetitionPrize* OwnPrize() const override { return IndividualPoints() > 0 ? Competition::OwnPrize() : nullptr; }

    Routine JoinEvent(int32_t initialPoints = 0) override;
    void Subscribe() override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

protected:
    void HoldTeams(std::optional<CompetitionRecord> news);

    virtual int32_t PointsOf(const LevelFinishedArgs& args) const = 0;
    virtual std::string_view WinEvent() const = 0;  // for analytics: each won level once, however often the server is told
    // With all points so far. The answer: how many of them the server has counted by that.
    virtual Answer<int32_t> SendJoin(int32_t points) = 0;
    virtual Answer<bool> SendPoints(int32_t newPoints, int32_t total) = 0;  // whether it was heard
    virtual void OnLeaveGuild() = 0;  // while an event is held

private:
    Routine TellPoints(int32_t newPoints);

    RunningRoutine _joining, _tellingAgain;
};
