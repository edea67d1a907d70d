#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

#include <optional>

// The rooms that players furnish. Players read "room" and "piece"; here these are area and task.

struct OneAreaCompletedTask {
    int32_t TaskId = 0;
    int32_t ChoiceId = -1;
    RECORD(OneAreaCompletedTask, TaskId, ChoiceId)
};

struct OneAreaTaskChoiceSettings {
    int32_t ChoiceId = 0;
    Colour Color;  // of its swatch
    RECORD(OneAreaTaskChoiceSettings, ChoiceId, Color)
};

// A piece. It can be built once all that it waits for stands.
struct OneAreaTaskSettings {
    static constexpr int NoChoice = -1;

    int32_t Id = 0;
    int32_t Price = 0;  // in stars
    std::string LocalizationKey, Name;
    std::string ImageId;
    std::vector<OneAreaTaskChoiceSettings> ChoiceSettings;
    std::vector<int32_t> inputs;  // ids of what must stand before
    RECORD(OneAreaTaskSettings, Id, Price, LocalizationKey, Name, ImageId, ChoiceSettings, inputs)

    bool HasChoices() const { return !ChoiceSettings.empty(); }
    const OneAreaTaskChoiceSettings* GetChoiceSettings(int choiceId) const;
    std::string GetLocalizedName() const;
    OneAreaCompletedTask AutoComplete() const;  // with its first variant

    bool ContainsInput(int otherTaskId) const;
    bool IsEligibleToShow(const std::vector<int32_t>& completedTasks) const;
};

struct OneAreaSettings {
    int64_t Id = 0;
    int32_t AreaVersion = 1;  // a new one empties the room that is being furnished
    int32_t NeededStars = 0;  // what all its pieces cost
    std::string AreaName;     // of its template below "Areas/"
    std::string TitleLocalizationKey, PreviewImageKey;
    std::vector<Reward> rewards;  // for the finished room
    std::vector<OneAreaTaskSettings> Graph;
    RECORD(OneAreaSettings, Id, AreaVersion, NeededStars, AreaName, TitleLocalizationKey, PreviewImageKey, rewards, Graph)

    std::string LocalizationKey() const;
    std::string PreviewImage() const;
    int GetNumberOfAllTasks() const { return static_cast<int>(Graph.size()); }
    const OneAreaTaskSettings* GetTaskSettings(int taskId) const;
    std::vector<int32_t> GetStartingTasks() const;
    std::vector<const OneAreaTaskSettings*> GetTasksFromInput(int taskId) const;
    std::vector<OneAreaCompletedTask> GetAutoCompletedTasks() const;
    bool HasChoices() const;
    // All that can be built, in an order in which it can.
    std::vector<int32_t> GetTasksInCompletionOrder() const;

    std::string FindFault() const;  // in words for whoever makes the room
};

struct AreaSettings : DataAssetSettings<AreaSettings> {
    int32_t PricesVersion = 0;           // one more whenever prices or pieces change: who has furnished keeps it all
    std::vector<OneAreaSettings> Areas;  // in the order in which they are furnished
    RECORD(AreaSettings, PricesVersion, Areas)

    // Newer settings may name rooms that this version of the game can't show: the way ends before them.
    size_t NumberOfAreas() const;
    const OneAreaSettings* GetAreaSettings(int64_t id) const;
    int64_t CalculateStarsTillArea(int64_t areaId) const;
    std::string ValidateSettings() const;

private:
    mutable std::optional<size_t> _numberOfAreas;
};
