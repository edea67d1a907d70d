#pragma once

#include "Features/HiddenGarden/HiddenGardenTable.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "Model/LiveEvents/UncollectedGifts.h"

struct HiddenGardenSettings : MiniGameSettings {
    std::vector<HGTable> tables;
    RECORD(HiddenGardenSettings, unlockLevel, previewLevel, startPoints, tables)

    HiddenGardenSettings() { startPoints = 1; }
    bool IsPlayable() const;
};

// The event as the server sends it.
struct HiddenGardenMsg {
    int64_t id = 0, endTimestamp = 0;
    HiddenGardenSettings settings;
    RECORD(HiddenGardenMsg, id, endTimestamp, settings)
};

struct HiddenGardenState : MiniGameState, UncollectedGifts {
    std::vector<int32_t> ClaimedRewards;  // indices of the tables whose gifts were collected
    std::optional<HiddenGardenTable> CurrentTable;
    int32_t CurrentTableNum = 0;  // index of the current table; the number of tables once all are finished
    bool FullCompleted = false;
    int32_t TotalGlovesEarned = 0;
    RECORD(HiddenGardenState, Id, EndTimestamp, ClaimedRewards, CurrentTable, CurrentTableNum, FullCompleted, TotalGlovesEarned,
           uncollected, lastSeasons)

    std::optional<HiddenGardenSettings> settings;  // not saved

    void Begin();
    void MoveToNextTable();
    bool InitCurrentTable();  // returns false if there is no further table, or no room for its cards
    int GetMaxGloves() const;
    bool IsReachedMaxGloves() const { return TotalGlovesEarned >= GetMaxGloves(); }
};
