#include "Features/Areas/AreasModel.h"

#include "Features/Areas/AreaModelStateFixer.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Progression/Rooms.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Model/UserDataOrder.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Login/LoginMessages.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

#include <algorithm>

void AreasModel::Initialize(const LoginResponse& loginResponse, UserData& data) {
    Rooms::Ask = [] { return Instance().IsFullyCompleted(); };
    NumOfClaimedTaskThisSession = 0;
    _hasJustFinished = false;
    bool isFixed = AreaModelStateFixer::FixIfNeeded(data);
    if (loginResponse.extraRewards && !loginResponse.extraRewards->areaRewards.empty())
        _extraRewards = loginResponse.extraRewards->areaRewards;
    isFixed |= AutoCompletePreviousRooms();
    if (isFixed)
        SaveState();
}

void AreasModel::SaveState() {
    Model::SaveState();
    ModelUpdated.Raise();
}

bool AreasModel::IsFullyCompleted() const {
    return CurrentAreaData().AreaId == static_cast<int64_t>(Settings().NumberOfAreas()) && CurrentAreaData().IsCompleted();
}

bool AreasModel::HasNextArea() const { return CurrentAreaData().IsCompleted() && Settings().GetAreaSettings(CurrentAreaData().AreaId + 1); }

// ---- Building

void AreasModel::ClaimTask(const OneAreaTaskSettings& task, int choiceId) {
    auto& current = CurrentAreaData();
    auto active = std::find(current.activeTasks.begin(), current.activeTasks.end(), task.Id);
    if (active == current.activeTasks.end() || current.HasCompletedTask(task.Id))
        return;
    current.userCompletedTasks.push_back({task.Id, choiceId});
    WalletModel::Instance().AddStars(-task.Price);
    current.activeTasks.erase(active);
    for (auto* opened : GetNewTasks(current, task.Id))
        current.activeTasks.push_back(opened->Id);
    AnalyticsTracker::LogEvent("ClaimAreaTask",
                               {{"areaId", Compose(current.AreaId)}, {"taskId", Compose(task.Id)}, {"choiceId", Compose(choiceId)}});
    ++NumOfClaimedTaskThisSession;
    _hasJustFinished = current.IsCompleted();
    SaveState();
}

void AreasModel::AutoCompleteFully() {
    auto& current = CurrentAreaData();
    auto missing = GetAllUncompletedTaskSettings(false);
    if (missing.empty())
        return;
    WalletModel::Instance().AddStars(-GetTasksSumStars(missing));
    for (auto* task : missing)
        current.userCompletedTasks.push_back(task->AutoComplete());
    current.activeTasks.clear();
    AnalyticsTracker::LogEvent("AutoClaimedRoom", {{"numOfTasks", missing.size()}});
    _hasJustFinished = true;
    SaveState();
}

FinishedTaskOutput AreasModel::ShowNewTasks() {
    FinishedTaskOutput output;
    if (std::exchange(_hasJustFinished, false))
        output.Rewards = ClaimRewards();
    SaveState();
    return output;
}

std::vector<const OneAreaTaskSettings*> AreasModel::GetNewTasks(const ::CurrentAreaData& current, int lastClaimedTaskId) {
    std::vector<const OneAreaTaskSettings*> tasks;
    auto completed = current.CompletedIds();
    auto isActive = [&](int id) {
        return std::find(current.activeTasks.begin(), current.activeTasks.end(), id) != current.activeTasks.end();
    };
    if (auto* settings = current.Settings())
        for (auto* task : settings->GetTasksFromInput(lastClaimedTaskId))
            if (!isActive(task->Id) && !current.HasCompletedTask(task->Id) && task->IsEligibleToShow(completed))
                tasks.push_back(task);
    return tasks;
}

// ---- From room to room

std::vector<Reward> AreasModel::GetCurrentAreaRewards() const {
    std::vector<Reward> rewards;
    if (auto* settings = CurrentAreaData().Settings())
        rewards = settings->rewards;
    rewards.insert(rewards.end(), _extraRewards.begin(), _extraRewards.end());
    for (auto& pieces : AlbumGifts::Now().forRoom)
        rewards.push_back(pieces);
    return rewards;
}

std::vector<Reward> AreasModel::ClaimRewards() {
    auto rewards = GetCurrentAreaRewards();
    for (auto& reward : rewards)
        reward.Assign(RewardSource::AreaCompletion);
    return rewards;
}

void AreasModel::StartNextArea(::CurrentAreaData& current) {
    auto* next = Settings().GetAreaSettings(current.AreaId + 1);
    if (!next)
        return;
    if (current.AreaId == 0)
        Data<AreasData>().pricesVersion = Settings().PricesVersion;
    if (!current.userCompletedTasks.empty())
        Data<AreasData>().completedAreasPresets.push_back({current.AreaId, std::move(current.userCompletedTasks)});
    current = {next->Id, next->AreaVersion, next->GetStartingTasks(), {}};
    ArenaUnlocked.Raise();
    AnalyticsTracker::LogEvent("StartNewArea", {{"areaId", Compose(current.AreaId)}});
}

void AreasModel::StartOver() {
    auto& current = CurrentAreaData();
    if (auto* settings = current.Settings()) {
        current.userCompletedTasks.clear();
        current.activeTasks = settings->GetStartingTasks();
    }
    SaveState();
}

void AreasModel::FurnishAfter(int wonLevels) {
    Data<AreasData>() = {};
    auto& current = CurrentAreaData();
    int64_t stars = wonLevels;
    do {
        StartNextArea(current);
        for (int id : current.Settings()->GetTasksInCompletionOrder()) {
            auto* task = current.GetTaskSettings(id);
            if (task->Price > stars || !task->IsEligibleToShow(current.CompletedIds()))
                continue;
            stars -= task->Price;
            current.userCompletedTasks.push_back(task->AutoComplete());
            std::erase(current.activeTasks, id);
            for (auto* opened : GetNewTasks(current, id))
                current.activeTasks.push_back(opened->Id);
        }
    } while (HasNextArea());
    WalletModel::Instance().AddStars(stars - WalletModel::Instance().Stars());
    SaveState();
}

AreaCompletionPreset* AreasModel::GetPresetForArea(int64_t areaId) const {
    auto& presets = Data<AreasData>().completedAreasPresets;
    auto found = std::find_if(presets.begin(), presets.end(), [=](auto& preset) { return preset.areaId == areaId; });
    return found == presets.end() ? nullptr : &*found;
}

std::vector<OneAreaCompletedTask>* AreasModel::GetCompletedTasks(int64_t areaId) const {
    if (areaId == CurrentAreaData().AreaId)
        return &CurrentAreaData().userCompletedTasks;
    auto* preset = GetPresetForArea(areaId);
    return preset ? &preset->completedTasks : nullptr;
}

const OneAreaCompletedTask* AreasModel::UpdateTaskChoice(int64_t areaId, int taskId, int choiceId, std::string_view source) {
    auto* tasks = GetCompletedTasks(areaId);
    if (!tasks)
        return nullptr;
    auto task = std::find_if(tasks->begin(), tasks->end(), [=](auto& one) { return one.TaskId == taskId; });
    if (task == tasks->end())
        return nullptr;
    task->ChoiceId = choiceId;
    AnalyticsTracker::LogEvent("AreaTaskEditChoice",
                               {{"areaId", areaId}, {"taskId", taskId}, {"choiceId", choiceId}, {"source", std::string(source)}});
    SaveState();
    return &*task;
}

// Gives default variants to pieces of finished rooms. Older versions of the game didn't save variants, and an update may
// have changed the pieces of a room.
bool AreasModel::AutoCompletePreviousRooms() {
    auto& presets = Data<AreasData>().completedAreasPresets;
    bool isChanged = false;
    for (auto* area = Settings().GetAreaSettings(1); area && area->Id < CurrentAreaData().AreaId;
         area = Settings().GetAreaSettings(area->Id + 1)) {
        auto* preset = GetPresetForArea(area->Id);
        if (!preset)
            preset = &presets.emplace_back(AreaCompletionPreset{area->Id, {}});
        if (static_cast<int>(preset->completedTasks.size()) != area->GetNumberOfAllTasks()) {
            preset->completedTasks = area->GetAutoCompletedTasks();
            isChanged = true;
        }
        for (auto& done : preset->completedTasks)
            if (auto* task = area->GetTaskSettings(done.TaskId);
                task && task->HasChoices() && done.ChoiceId == OneAreaTaskSettings::NoChoice) {
                done = task->AutoComplete();
                isChanged = true;
            }
    }
    return isChanged;
}

// ---- Missing pieces

std::vector<const OneAreaTaskSettings*> AreasModel::GetAllUncompletedTaskSettings(bool sortInCompletionOrder) const {
    auto& current = CurrentAreaData();
    std::vector<const OneAreaTaskSettings*> tasks;
    auto* settings = current.Settings();
    if (!settings)
        return tasks;
    auto add = [&](const OneAreaTaskSettings& task) {
        if (!current.HasCompletedTask(task.Id))
            tasks.push_back(&task);
    };
    if (sortInCompletionOrder)
        for (int id : settings->GetTasksInCompletionOrder())
            add(*settings->GetTaskSettings(id));
    else
        for (auto& task : settings->Graph)
            add(task);
    return tasks;
}

int64_t AreasModel::GetTasksSumStars(const std::vector<const OneAreaTaskSettings*>& tasks) {
    int64_t stars = 0;
    for (auto* task : tasks)
        stars += task->Price;
    return stars;
}

int AreasModel::GetNumberOfClaimableTasks() const {
    auto& current = CurrentAreaData();
    return static_cast<int>(std::count_if(current.activeTasks.begin(), current.activeTasks.end(), [&](int id) {
        auto* task = current.GetTaskSettings(id);
        return task && !current.HasCompletedTask(id) && task->Price <= WalletModel::Instance().Stars();
    }));
}

std::vector<const OneAreaTaskSettings*> AreasModel::GetTasksWithPrices() const {
    auto& current = CurrentAreaData();
    std::vector<const OneAreaTaskSettings*> tasks;
    bool isFirstStarSpent = ProgressionModel::Instance().CurrentUserJourneyLevel() == 2 && WalletModel::Instance().Stars() == 0;
    if (isFirstStarSpent)
        return tasks;
    for (int id : current.activeTasks)
        if (auto* task = current.GetTaskSettings(id))
            tasks.push_back(task);
    return tasks;
}

bool AreasModel::CanFullyComplete() const {
    auto missing = GetAllUncompletedTaskSettings(false);
    if (missing.empty())
        return false;
    if (CurrentAreaData().TotalTasks() == 1)
        return true;
    return missing.size() > 1 && WalletModel::Instance().Stars() >= GetTasksSumStars(missing);
}

MODEL(AreasModel)
PART_OF_USER_DATA(AreasData, RoomsData)

NOTIFICATION_BADGE(
    AreaTask,
    [](auto& badge) {
        badge.Follow(AreasModel::Instance().ModelUpdated);
        badge.Follow(WalletModel::Instance().WalletUpdated);  // the stars of a won level may be enough for a piece
    },
    [] {
        auto& areas = AreasModel::Instance();
        // For a room with a single piece, CanFullyComplete doesn't check whether the player has enough stars. HasTasksForClaim does.
        if (areas.HasNextArea() || (areas.CanFullyComplete() && areas.HasTasksForClaim()))
            return BadgeData::RedMark();
        return BadgeData{.Amount = areas.GetNumberOfClaimableTasks()};
    })
