#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

#include <optional>

// The server's word.
struct LuckyMail {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0, previewLevel = 0;  // won levels
    int64_t rerunCost = 0;
    std::vector<int32_t> coinsReviveCost;
    bool globalReviveCost = false;  // by how often one mends in a run; otherwise by the letter
    RECORD(LuckyMail, id, endTimestamp, unlockLevel, previewLevel, rerunCost, coinsReviveCost, globalReviveCost)
};

// A run that goes on. It stands in the document with each letter as it is drawn, so nobody can leave a sock behind, and nobody
// loses a gift.
struct LuckyMailRun {
    bool Failed = false;  // a sock lies on the table
    std::vector<Reward> ClaimedRewards;
    int32_t numOfContinue = 0;
    int32_t Letters = 0;  // that were opened
    int64_t Price = 0;    // paid for it
    RECORD(LuckyMailRun, Failed, ClaimedRewards, numOfContinue, Letters, Price)
};

struct LuckyMailInfo {
    int64_t Id = 0;
    int32_t CurrentConfig = 0, CurrentIndex = 0;
    int32_t CurrentRun = 0;  // how many are over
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

void TakeSettings(LuckyMailInfo& info, const LuckyMail& message);
