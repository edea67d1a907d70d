#pragma once

#include "Records/BaseServerRequest.h"
#include "Records/Rewards/Reward.h"
#include "Records/User/User.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The share of the others who come through a round.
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
    int32_t questDurationHours = 0;   // that a run lasts
    int32_t delayBetweenEntries = 0;  // minutes from the end of a run to the next one
    int32_t winsNeeded = 0;
    Reward mainReward;  // shared by all who arrive
    int32_t totalPlayers = 0;
    std::vector<WalkingPathStageSettings> stages;
    int32_t userMultipliers = 1;  // players for whom each of the others stands
    RECORD(WalkingPathSettings, unlockLevel, previewLevel, questDurationHours, delayBetweenEntries, winsNeeded, mainReward, totalPlayers,
           stages, userMultipliers)

    bool IsPlayable() const { return winsNeeded > 0 && !stages.empty(); }
};

// A run. Without an id one could begin.
struct WalkingPath {
    int64_t id = 0, startTimestamp = 0;
    int64_t finishTimestamp = 0;  // 0: it goes on
    bool won = false;
    WalkingPathSettings settings;
    std::vector<User> users;  // the others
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
