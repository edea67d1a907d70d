#pragma once

#include "Model/Competitions/Competition.h"
#include "Records/Competitions/SolitaireLeagueMessages.h"

// The Garden League, for players who have won all levels of the journey and furnished all rooms. Each level is a round, and
// gives points until the league ends.
class SolitaireLeagueModel final : public BaseModel<SolitaireLeagueModel, Competition> {
public:
    Event<> LeagueJoined{"league joined"};  // also raised if joining has failed; check IsJoined()

    SolitaireLeagueModel();

    bool IsFinished() const override { return IsJoined() && !HasActiveEvent(); }
    bool ShouldJoin() const;          // whether the player should join before the next level
    bool ForceToFinishTasks() const;  // whether the player must furnish the rooms before joining
    int32_t Round() const;            // the next round, from 1

    Routine JoinEvent(int32_t initialPoints = 0) override;
    Routine FetchLeaderboards() override;

    void OnStartLevel() override;
    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

    bool ShouldSync(LiveEventSyncReason reason) const override;
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    bool CanJoinOnceFurnished() const;  // whether the player could join if all rooms were furnished
    void UpdateLeague(std::optional<SolitaireLeague> newLeague);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd);
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
