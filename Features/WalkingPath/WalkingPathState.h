#pragma once

#include "Records/Competitions/WalkingPathMessages.h"

class FreeRandom;

// The player's run in the event, with all data that is needed to continue it without the server.
struct WalkingPathState {
    int64_t Id = 0, StartTimestamp = 0;
    int64_t FinishTimestamp = 0;  // 0 while the run continues
    int32_t Stage = 0;            // number of played rounds
    bool Won = false;             // whether the last round was won
    std::vector<User> RemainingUsers;
    std::vector<User> LostUsers;  // players who dropped out in the last round
    int32_t UsersMultiplier = 1;  // how many players each user in these two lists stands for
    bool HasUpdate = false;       // the player hasn't seen the last round yet
    double StartInventory = 0;    // value of everything that the player owned at the start, in dollars
    WalkingPathSettings Settings;
    RECORD(WalkingPathState, Id, StartTimestamp, FinishTimestamp, Stage, Won, RemainingUsers, LostUsers, UsersMultiplier, HasUpdate,
           StartInventory, Settings)

    bool IsFinished() const { return FinishTimestamp > 0; }
    bool IsReachedEnd() const { return Stage == Settings.winsNeeded; }
    bool IsExpired() const;  // if the run continues: its time is up; if it is finished: the next run may start
    int64_t AvailableFrom() const;
    int64_t GetEndTimestamp() const;
    int32_t GetRemainingUsers(bool includeLost) const;  // including the player
    const WalkingPathStageSettings* GetCurrentStage() const;  // the stage that the player plays next
    Reward GetWinningReward() const;

    void PlayRound(FreeRandom& random);  // some of the other players drop out
    void OnShown();
};
