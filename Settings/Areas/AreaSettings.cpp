#include "Settings/Areas/AreaSettings.h"

#include "GameMechanics/Data/RewardType.h"
#include "Utility/Contains.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Words.h"

#include <algorithm>

// ---- Pieces

const OneAreaTaskChoiceSettings* OneAreaTaskSettings::GetChoiceSettings(int choiceId) const {
    auto found = std::find_if(ChoiceSettings.begin(), ChoiceSettings.end(), [=](auto& choice) { return choice.ChoiceId == choiceId; });
    return found == ChoiceSettings.end() ? nullptr : &*found;
}

std::string OneAreaTaskSettings::GetLocalizedName() const {
    return LocalizationKey.empty() ? Name : Words::Translate("Areas/" + LocalizationKey);
}

OneAreaCompletedTask OneAreaTaskSettings::AutoComplete() const { return {Id, HasChoices() ? ChoiceSettings.front().ChoiceId : NoChoice}; }

bool OneAreaTaskSettings::ContainsInput(int otherTaskId) const { return Contains(inputs, otherTaskId); }

// A piece of the room can be built when all pieces before it (inputs) are built.
bool OneAreaTaskSettings::IsEligibleToShow(const std::vector<int32_t>& completedTasks) const {
    return std::all_of(inputs.begin(), inputs.end(), [&](int32_t input) { return Contains(completedTasks, input); });
}

// ---- Rooms

std::string OneAreaSettings::LocalizationKey() const {
    return "Areas/" + (TitleLocalizationKey.empty() ? Compose("area_name_", Id) : TitleLocalizationKey);
}

std::string OneAreaSettings::PreviewImage() const { return PreviewImageKey.empty() ? Compose("area_", Id, "_preview") : PreviewImageKey; }

const OneAreaTaskSettings* OneAreaSettings::GetTaskSettings(int taskId) const {
    auto found = std::find_if(Graph.begin(), Graph.end(), [=](auto& task) { return task.Id == taskId; });
    return found == Graph.end() ? nullptr : &*found;
}

std::vector<int32_t> OneAreaSettings::GetStartingTasks() const {
    std::vector<int32_t> ids;
    for (auto& task : Graph)
        if (task.inputs.empty())
            ids.push_back(task.Id);
    return ids;
}

std::vector<const OneAreaTaskSettings*> OneAreaSettings::GetTasksFromInput(int taskId) const {
    std::vector<const OneAreaTaskSettings*> tasks;
    for (auto& task : Graph)
        if (task.ContainsInput(taskId))
            tasks.push_back(&task);
    return tasks;
}

std::vector<OneAreaCompletedTask> OneAreaSettings::GetAutoCompletedTasks() const {
    std::vector<OneAreaCompletedTask> tasks;
    for (auto& task : Graph)
        tasks.push_back(task.AutoComplete());
    return tasks;
}

bool OneAreaSettings::HasChoices() const {
    return std::any_of(Graph.begin(), Graph.end(), [](auto& task) { return task.HasChoices(); });
}

// Returns the pieces of the room in an order in which a player could build them. Leaves out pieces that can never be built.
std::vector<int32_t> OneAreaSettings::GetTasksInCompletionOrder() const {
    auto order = GetStartingTasks();  // all pieces that can be built so far; the first `builtCount` of them are built
    for (size_t builtCount = 1; builtCount <= order.size(); ++builtCount) {
        std::vector<int32_t> built(order.begin(), order.begin() + static_cast<long>(builtCount));
        for (auto* task : GetTasksFromInput(built.back())) {
            bool isListed = Contains(order, task->Id);
            if (!isListed && task->IsEligibleToShow(built))
                order.push_back(task->Id);
        }
    }
    return order;
}

// Checks that the player can build the whole room, and that the prices of its pieces add up to NeededStars.
std::string OneAreaSettings::FindFault() const {
    int64_t stars = 0;
    for (auto& task : Graph) {
        if (GetTaskSettings(task.Id) != &task)
            return Compose("two pieces have the id ", task.Id);
        if (task.Price < 0)
            return Compose("piece ", task.Id, " costs less than nothing");
        stars += task.Price;
    }
    if (Graph.empty())
        return "it has no pieces";
    if (stars != NeededStars)
        return Compose("its pieces cost ", stars, " stars, not ", NeededStars);
    if (GetTasksInCompletionOrder().size() != Graph.size())
        return "some pieces wait for each other, or for a piece that doesn't exist";

    if (std::any_of(rewards.begin(), rewards.end(), [](auto& reward) { return reward.RewardType == RewardType::Stars; }))
        return "stars can't be a gift: they count won levels";

    // The name is used as part of a path.
    auto isLetterOrDigit = [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9');
    };
    if (AreaName.empty() || !std::all_of(AreaName.begin(), AreaName.end(), isLetterOrDigit))
        return Compose("\"", AreaName, "\" is not a valid template name: use only letters and digits");
    return {};
}

// ---- All rooms

// Returns how many rooms this version of the game can show. Newer settings may already list more.
size_t AreaSettings::NumberOfAreas() const {
    if (!_numberOfAreas) {
        auto isUnknown = [](auto& area) { return !Resources::Exists("Areas/" + area.AreaName); };
        _numberOfAreas = static_cast<size_t>(std::find_if(Areas.begin(), Areas.end(), isUnknown) - Areas.begin());
    }
    return *_numberOfAreas;
}

const OneAreaSettings* AreaSettings::GetAreaSettings(int64_t id) const {
    bool exists = id >= 1 && id <= static_cast<int64_t>(NumberOfAreas());
    return exists ? &Areas[static_cast<size_t>(id) - 1] : nullptr;
}

// Returns how many stars all rooms before this one cost together.
int64_t AreaSettings::CalculateStarsTillArea(int64_t areaId) const {
    int64_t stars = 0;
    for (auto& area : Areas) {
        if (area.Id >= areaId)
            break;
        stars += area.NeededStars;
    }
    return stars;
}

// AreaModelStateFixer compares this number with that of the player's last login. After a change of prices, players keep their rooms.
int32_t AreaSettings::PricesVersion() const {
    uint32_t version = 0;
    auto add = [&version](int64_t number) { version = version * 31 + static_cast<uint32_t>(number); };
    for (auto& area : Areas) {
        add(area.Id);
        for (auto& task : area.Graph) {
            add(task.Id);
            add(task.Price);
        }
    }
    return static_cast<int32_t>(version);
}

std::string AreaSettings::ValidateSettings() const {
    if (Areas.empty())
        return "There are no rooms!";

    for (size_t i = 0; i < Areas.size(); ++i) {
        if (Areas[i].Id != static_cast<int64_t>(i) + 1)
            return Compose("Rooms are numbered from 1 on, in their order; in place ", i + 1, " there is ", Areas[i].Id,
                           "! Add new rooms at the end, because saved games know a room by its number.");
        auto fault = Areas[i].FindFault();
        if (!fault.empty())
            return Compose("Room ", Areas[i].Id, ": ", fault, "!");
    }

    auto& pieces = Areas.front().Graph;
    if (std::none_of(pieces.begin(), pieces.end(), [](auto& piece) { return piece.inputs.empty() && piece.Price <= 1; }))
        return "Room 1 must begin with a piece for one star: a tutorial lets the player buy it after the first level!";
    return "";
}
