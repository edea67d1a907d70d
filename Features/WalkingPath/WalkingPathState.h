#pragma once

#include "Records/Competitions/WalkingPathMessages.h"

class FreeRandom;

// The player's run over the pond, with all that it needs to go on without the server.
struct WalkingPathState {
    int64_t Id = 0, StartTimestamp = 0;
    int64_t FinishTimestamp = 0;  // 0: it goes on
    int32_t Stage = 0;            // rounds played
    bool Won = false;             // the last one
    std::vector<User> RemainingUsers;
    std::vector<User> LostUsers;  // in the last round
    int32_t UsersMultiplier = 1;  // players for whom each of the others stands
    bool HasUpdate = false;       // the player hasn't seen the last round yet
    double StartInventory = 0;    // what the player owned then, in dollars
    WalkingPathSettings Settings;
    RECORD(WalkingPathState, Id, StartTimestamp, FinishTimestamp, Stage, Won, RemainingUsers, LostUsers, UsersMultiplier, HasUpdate,
           StartInventory, Settings)

    bool IsFinished() const { return FinishTimestamp > 0; }
    bool IsReachedEnd() const { return Stage == Settings.winsNeeded; }
    bool IsExpired() const;  // a run that goes on: its time is up; a finished one: the next may begin
    int64_t AvailableFrom() const;
    int64_t GetEndTimestamp() const;
    int32_t GetRemainingUsers(bool includeLost) const;  // with the player
    const WalkingPathStageSettings* GetCurrentStage() const;  // about to be played
    Reward GetWinningReward() const;

    void PlayRound(FreeRandom& random);  // some of the others drop out
    void OnShown();
};
