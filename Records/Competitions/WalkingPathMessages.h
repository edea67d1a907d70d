#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The share of the other players who win a round, from 0 to 1. It is chosen randomly between min and max.
struct WalkingPathWinRange {
    double min = 0, max = 0;
    RECORD(WalkingPathWinRange, min, max)
};

struct WalkingPathStageSettings {
    WalkingPathWinRange winRange;
    int32_t bonusCards = 0;
    int32_t noMatch = 0;
    bool overrideMomsGift = false;
    RECORD(WalkingPathStageSettings, winRange, bonusCards, noMatch, overrideMomsGift)
};

struct WalkingPathSettings {
    int32_t unlockLevel = 0, previewLevel = 0;
    int32_t questDurationHours = 0;   // duration of a run
    int32_t delayBetweenEntries = 0;  // minutes from the end of a run until the next one can start
    int32_t winsNeeded = 0;
    Reward mainReward;  // shared by all players who reach the end
    int32_t totalPlayers = 0;
    std::vector<WalkingPathStageSettings> stages;
    int32_t userMultipliers = 1;  // number of players that each entry of WalkingPath::users stands for
    RECORD(WalkingPathSettings, unlockLevel, previewLevel, questDurationHours, delayBetweenEntries, winsNeeded, mainReward, totalPlayers,
           stages, userMultipliers)

    bool IsPlayable() const { return winsNeeded > 0 && !stages.empty(); }
};

// A run of the event Across the Pond: an attempt to win several levels in a row. Its id is 0 if the player has never
// started one. If the last run is over, `settings` are those of the next run.
struct WalkingPath {
    int64_t id = 0, startTimestamp = 0;
    int64_t finishTimestamp = 0;  // 0 while the run is going on
    bool won = false;
    WalkingPathSettings settings;
    std::vector<User> users;  // the other players
    RECORD(WalkingPath, id, startTimestamp, finishTimestamp, won, settings, users)
};

struct StartWalkingPathEventResponse {
    std::optional<WalkingPath> walkingPath;
    RECORD(StartWalkingPathEventResponse, walkingPath)
};

struct StartWalkingPathEventRequest : BaseServerRequest<StartWalkingPathEventRequest, StartWalkingPathEventResponse> {
    static constexpr std::string_view Url = "/walking_path/start";
    RECORD(StartWalkingPathEventRequest)
};

struct FinishWalkingPathEventResponse {
    bool success = true;
    RECORD(FinishWalkingPathEventResponse, success)
};

struct FinishWalkingPathEventRequest : BaseServerRequest<FinishWalkingPathEventRequest, FinishWalkingPathEventResponse> {
    static constexpr std::string_view Url = "/walking_path/finish";
    int64_t eventId = 0;
    bool won = false;
    RECORD(FinishWalkingPathEventRequest, eventId, won)
};
