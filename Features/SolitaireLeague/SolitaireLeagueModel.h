#pragma once

#include "Model/Competitions/Competition.h"
#include "Records/Competitions/SolitaireLeagueMessages.h"

// For whoever has won the whole journey and furnished all rooms: every level is a round, and counts until the league ends.
class SolitaireLeagueModel final : public BaseModel<SolitaireLeagueModel, Competition> {
public:
    Event<> LeagueJoined{"league joined"};  // also when that failed: ask IsJoined

    SolitaireLeagueModel();

    bool IsFinished() const override { return IsJoined() && !HasActiveEvent(); }
    bool ShouldJoin() const;          // before the next level
    bool ForceToFinishTasks() const;  // the rooms, before joining
    int32_t Round() const;            // that is played next, from 1

    Routine JoinEvent(int32_t initialPoints = 0) override;
    Routine FetchLeaderboards() override;

    void OnStartLevel() override;
    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

    bool ShouldSync(LiveEventSyncReason reason) const override;
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    bool IsWaiting() const;  // for a player who could join
    void UpdateLeague(std::optional<SolitaireLeague> newLeague);
    Routine UpdateLeaderboardPoints(int32_t amountToAdd);
    Routine SendFinish(int64_t id, FinalPlace place) override;
};
