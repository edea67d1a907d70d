/*
 * Looks up the current room's pieces in the settings and the save, and derives the spent stars and
 * the room's completion from them.
 */
#include "Features/Areas/AreasData.h"

#include <algorithm>

const OneAreaTaskSettings* CurrentAreaData::GetTaskSettings(int taskId) const {
    auto* settings = Settings();
    return settings ? settings->GetTaskSettings(taskId) : nullptr;
}

const OneAreaCompletedTask* CurrentAreaData::GetCompletedTask(int taskId) const {
    auto found = std::find_if(userCompletedTasks.begin(), userCompletedTasks.end(), [=](auto& task) { return task.TaskId == taskId; });
    // Points into the vector, so adding or removing completed tasks can invalidate it.
    return found == userCompletedTasks.end() ? nullptr : &*found;
}

std::vector<int32_t> CurrentAreaData::CompletedIds() const {
    std::vector<int32_t> ids;
    for (auto& task : userCompletedTasks)
        ids.push_back(task.TaskId);
    return ids;
}

int64_t CurrentAreaData::CalculateSpentStars() const {
    int64_t stars = 0;
    // A piece that the settings lack adds nothing.
    for (auto& task : userCompletedTasks)
        if (auto* settings = GetTaskSettings(task.TaskId))
            stars += settings->Price;
    return stars;
}

int64_t AreasData::CalculateSpentStars() const {
    // If a built piece costs 3 today but the player paid 2, savedStars is 1 and the piece counts
    // as 2.
    return AreaSettings::Instance().CalculateStarsTillArea(CurrentAreaData.AreaId) + CurrentAreaData.CalculateSpentStars() - savedStars;
}

int CurrentAreaData::TotalTasks() const {
    auto* settings = Settings();
    return settings ? settings->GetNumberOfAllTasks() : 0;
}

// Without the check of Settings(), an unknown room would count as completed, because TotalTasks()
// is 0 then.
bool CurrentAreaData::IsCompleted() const { return Settings() && static_cast<int>(userCompletedTasks.size()) >= TotalTasks(); }
