#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

#include <optional>

// The rooms that players furnish. An area is a room, and a task is a piece of furniture.

struct OneAreaCompletedTask {
    int32_t TaskId = 0;
    int32_t ChoiceId = -1;
    RECORD(OneAreaCompletedTask, TaskId, ChoiceId)
};

struct OneAreaTaskChoiceSettings {
    int32_t ChoiceId = 0;
    Colour Color;  // colour of the button that selects this variant
    RECORD(OneAreaTaskChoiceSettings, ChoiceId, Color)
};

// A piece of furniture. It can be built once all pieces in `inputs` are built.
struct OneAreaTaskSettings {
    static constexpr int NoChoice = -1;

    int32_t Id = 0;
    int32_t Price = 0;  // in stars
    std::string LocalizationKey, Name;
    std::string ImageId;
    std::vector<OneAreaTaskChoiceSettings> ChoiceSettings;
    std::vector<int32_t> inputs;  // ids of the pieces that must be built before
    RECORD(OneAreaTaskSettings, Id, Price, LocalizationKey, Name, ImageId, ChoiceSettings, inputs)

    bool HasChoices() const { return !ChoiceSettings.empty(); }
    const OneAreaTaskChoiceSettings* GetChoiceSettings(int choiceId) const;
    std::string GetLocalizedName() const;
    OneAreaCompletedTask AutoComplete() const;  // returns this piece as built in its first variant

    bool ContainsInput(int otherTaskId) const;
    bool IsEligibleToShow(const std::vector<int32_t>& completedTasks) const;
};

struct OneAreaSettings {
    int64_t Id = 0;
    int32_t AreaVersion = 1;  // when it changes, the room is emptied if the player is still furnishing it
    int32_t NeededStars = 0;  // the sum of the prices of all pieces
    std::string AreaName;     // name of the template in "Areas/"
    std::string TitleLocalizationKey, PreviewImageKey;
    std::vector<Reward> rewards;  // for finishing the room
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
    // Returns the ids of all pieces that can be built, in a possible order.
    std::vector<int32_t> GetTasksInCompletionOrder() const;

    std::string FindFault() const;  // returns a message for the developer, or an empty string
};

struct AreaSettings : DataAssetSettings<AreaSettings> {
    std::vector<OneAreaSettings> Areas;  // in the order in which players furnish them
    RECORD(AreaSettings, Areas)

    // Returns another number as soon as a price changes, or a room gets other pieces.
    int32_t PricesVersion() const;

    // Returns the number of rooms before the first one without a template. Downloaded settings may contain rooms that this version of the
    // game can't show yet.
    size_t NumberOfAreas() const;
    const OneAreaSettings* GetAreaSettings(int64_t id) const;
    int64_t CalculateStarsTillArea(int64_t areaId) const;
    std::string ValidateSettings() const;

private:
    mutable std::optional<size_t> _numberOfAreas;
};
