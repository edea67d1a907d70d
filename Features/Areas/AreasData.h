#pragma once

#include "Settings/Areas/AreaSettings.h"

// The room that is being furnished.
struct CurrentAreaData {
    int64_t AreaId = 0;  // 0: none
    int32_t AreaVersion = 1;
    std::vector<int32_t> activeTasks;  // pieces that can be built now
    std::vector<OneAreaCompletedTask> userCompletedTasks;
    RECORD(CurrentAreaData, AreaId, AreaVersion, activeTasks, userCompletedTasks)

    const OneAreaSettings* Settings() const { return AreaSettings::Instance().GetAreaSettings(AreaId); }
    const OneAreaTaskSettings* GetTaskSettings(int taskId) const;
    bool HasCompletedTask(int taskId) const { return GetCompletedTask(taskId) != nullptr; }
    const OneAreaCompletedTask* GetCompletedTask(int taskId) const;
    std::vector<int32_t> CompletedIds() const;
    int64_t CalculateSpentStars() const;
    int TotalTasks() const;
    bool IsCompleted() const;
};

// A finished room, with the variants that the player has chosen.
struct AreaCompletionPreset {
    int64_t areaId = 0;
    std::vector<OneAreaCompletedTask> completedTasks;
    RECORD(AreaCompletionPreset, areaId, completedTasks)
};

struct AreasData {
    ::CurrentAreaData CurrentAreaData;
    std::vector<AreaCompletionPreset> completedAreasPresets;
    int32_t pricesVersion = 0;  // AreaSettings::PricesVersion() at the last login
    int64_t savedStars = 0;     // today's prices of all built pieces, minus the stars that the player has paid for them
    int64_t lastGiftedArea = 0;  // the last room for which the player has got the gifts
    RECORD(AreasData, CurrentAreaData, completedAreasPresets, pricesVersion, savedStars, lastGiftedArea)

    int64_t CalculateSpentStars() const;  // in all rooms
};
