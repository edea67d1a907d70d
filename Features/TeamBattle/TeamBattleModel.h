#pragma once

#include "Model/Competitions/TeamCompetition.h"
#include "Records/Competitions/TeamBattleMessages.h"

// The event Pillow Fight, in which teams play against each other. All members get a prize for the place of their team, and the best
// members get another prize. The places and prizes in `Record()` are those of the members.
class TeamBattleModel final : public BaseModel<TeamBattleModel, TeamCompetition> {
public:
    TeamBattleModel();

    int32_t TeamPosition() const;  // place of the player's team, from 0; -1 if there is none
    // Places count from 1. Returns no rewards if the place wins nothing.
    static CompetitionPrize GetTeamRewardBasedOnPosition(const TeamBattle& battle, int32_t position);

    Routine FetchLeaderboards() override;
    void ScheduleNotifications() override;

    bool ShouldSync(LiveEventSyncReason reason) const override;
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    const TeamBattle* Battle() const { return MessageAs<TeamBattle>(); }
    void UpdateEvent(std::optional<TeamBattle> newBattle);

    int32_t PointsOf(const LevelFinishedArgs& args) const override;
    std::string_view WinEvent() const override { return "UpdateTeamBattlePoints"; }
    Answer<int32_t> SendJoin(int32_t points) override;
    Answer<bool> SendPoints(int32_t newPoints, int32_t total) override;
    void OnLeaveGuild() override;
    void GiveExtraRewards(std::vector<Reward>& won) override;
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
