#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The event as the server sends it.
struct LuckyMail {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 0;  // won levels
    int64_t rerunCost = 0;
    std::vector<int32_t> coinsReviveCost;  // prices for continuing a run after a letter with a sock
    bool globalReviveCost = false;  // index of coinsReviveCost: if true, how often the player has continued the run; otherwise the round
    RECORD(LuckyMail, id, endTimestamp, unlockLevel, previewLevel, rerunCost, coinsReviveCost, globalReviveCost)
};

// The current run, in which the player opens letters with gifts. A letter with a sock ends the run, unless the player pays. The run is
// saved with each letter. So closing the game neither undoes a sock nor loses gifts.
struct LuckyMailRun {
    bool Failed = false;  // the last letter contained a sock
    std::vector<Reward> ClaimedRewards;
    int32_t numOfContinue = 0;
    int32_t Letters = 0;  // number of opened letters
    int64_t Price = 0;    // what the player has paid for the run
    RECORD(LuckyMailRun, Failed, ClaimedRewards, numOfContinue, Letters, Price)
};

// The event as it is saved for the player.
struct LuckyMailInfo {
    int64_t Id = 0;
    int32_t CurrentConfig = 0, CurrentIndex = 0;
    int32_t CurrentRun = 0;  // number of finished runs
    int64_t EndTimestamp = 0;
    int32_t UnlockLevel = 0, PreviewLevel = 0;
    int64_t RerunCost = 0;
    std::vector<int32_t> CoinsReviveCost;
    bool GlobalReviveCost = false;
    std::optional<LuckyMailRun> Run;
    RECORD(LuckyMailInfo, Id, CurrentConfig, CurrentIndex, CurrentRun, EndTimestamp, UnlockLevel, PreviewLevel, RerunCost, CoinsReviveCost,
           GlobalReviveCost, Run)

    int64_t GetReviveCost(int32_t reviveCount, int32_t level) const;
};

void ApplySettings(LuckyMailInfo& info, const LuckyMail& message);
