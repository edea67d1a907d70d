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
#include "Utility/Contains.h"
#include "Utility/Log.h"

#include <algorithm>

// At each login, adapts the saved rooms to the settings, because an update may have changed rooms, furniture or prices.
void AreasModel::Initialize(const LoginResponse& loginResponse, UserData& data) {
    Rooms::Provider = [] { return Instance().IsFullyCompleted(); };  // lets other features ask whether all rooms are furnished
    NumOfClaimedTaskThisSession = 0;
    _hasJustFinished = false;

    auto& rooms = data.Get<AreasData>();
    auto& current = rooms.CurrentAreaData;
    auto& offered = current.activeTasks;
    bool lackedPiece = std::any_of(offered.begin(), offered.end(), [&](int id) { return !current.HasCompletedTask(id); });
    bool wasFinished = !lackedPiece && !current.userCompletedTasks.empty();
    if (wasFinished)
        rooms.lastGiftedArea = current.AreaId;  // saves of older versions don't say that the player already has the gifts for this room
    bool isChanged = AreaModelStateFixer::FixIfNeeded(data);

    // If an update has removed the only missing piece, the room is finished now. Gives the player the gifts for it, but only once: a room
    // may have a piece on a friend's server that it lacks on the device's own server, and the player may often change the server.
    if (lackedPiece && current.IsCompleted() && rooms.lastGiftedArea != current.AreaId) {
        rooms.lastGiftedArea = current.AreaId;
        for (auto gift : current.Settings()->rewards)
            gift.Assign(RewardSource::AreaCompletion);
    }

    if (loginResponse.extraRewards && !loginResponse.extraRewards->areaRewards.empty())
        _extraRewards = loginResponse.extraRewards->areaRewards;
    isChanged |= AutoCompletePreviousRooms();
    if (isChanged)
        SaveState();
}

void AreasModel::SaveState() {
    Model::SaveState();
    ModelUpdated.Raise();
}

bool AreasModel::IsFullyCompleted() const {
    return CurrentAreaData().AreaId == static_cast<int64_t>(Settings().NumberOfAreas()) && CurrentAreaData().IsCompleted();
}

bool AreasModel::CanStartNextArea() const {
    return CurrentAreaData().IsCompleted() && Settings().GetAreaSettings(CurrentAreaData().AreaId + 1);
}

// ---- Building

// The player buys a piece of furniture for stars, in one of its variants. Other pieces may need this one and can be bought from now on.
void AreasModel::ClaimTask(const OneAreaTaskSettings& task, int choiceId) {
    auto& current = CurrentAreaData();
    auto activeTask = std::find(current.activeTasks.begin(), current.activeTasks.end(), task.Id);
    if (activeTask == current.activeTasks.end() || current.HasCompletedTask(task.Id))
        return;

    current.userCompletedTasks.push_back({task.Id, choiceId});
    WalletModel::Instance().AddStars(-task.Price);
    current.activeTasks.erase(activeTask);
    for (auto* newTask : GetNewTasks(current, task.Id))
        current.activeTasks.push_back(newTask->Id);
    AnalyticsTracker::LogEvent("ClaimAreaTask",
                               {{"areaId", Compose(current.AreaId)}, {"taskId", Compose(task.Id)}, {"choiceId", Compose(choiceId)}});

    ++NumOfClaimedTaskThisSession;
    _hasJustFinished = current.IsCompleted();
    SaveState();
}

// The player buys all missing pieces of the room at once.
void AreasModel::AutoCompleteFully() {
    auto& current = CurrentAreaData();
    auto missingTasks = GetAllUncompletedTaskSettings(/*sortInCompletionOrder=*/false);
    if (missingTasks.empty())
        return;

    WalletModel::Instance().AddStars(-GetTasksSumStars(missingTasks));
    for (auto* task : missingTasks)
        current.userCompletedTasks.push_back(task->AutoComplete());
    current.activeTasks.clear();
    AnalyticsTracker::LogEvent("AutoClaimedRoom", {{"numOfTasks", missingTasks.size()}});
    _hasJustFinished = true;
    SaveState();
}

// Called after the player has bought furniture. If that was the last piece of the room, gives the player the gifts for the room.
FinishedTaskOutput AreasModel::ShowNewTasks() {
    FinishedTaskOutput output;
    if (_hasJustFinished) {
        _hasJustFinished = false;
        output.Rewards = ClaimRewards();
    }
    SaveState();
    return output;
}

// Some pieces of furniture can only be built after others, for example a lamp after its table. Returns the pieces that were waiting for the
// last built piece, unless they still need another piece.
std::vector<const OneAreaTaskSettings*> AreasModel::GetNewTasks(const ::CurrentAreaData& current, int lastClaimedTaskId) {
    auto* settings = current.Settings();
    if (!settings)
        return {};

    auto completedIds = current.CompletedIds();
    std::vector<const OneAreaTaskSettings*> newTasks;
    auto dependentTasks = settings->GetTasksFromInput(lastClaimedTaskId);
    for (auto* task : dependentTasks)
        if (!Contains(current.activeTasks, task->Id) && !current.HasCompletedTask(task->Id) && task->IsEligibleToShow(completedIds))
            newTasks.push_back(task);
    return newTasks;
}

// ---- From room to room

// Returns the gifts for finishing the current room. They may contain pieces for the album. A room can be finished several times, because an
// update may add a piece or empty the room. But it gives its gifts only once.
std::vector<Reward> AreasModel::GetCurrentAreaRewards() const {
    if (Data<AreasData>().lastGiftedArea == CurrentAreaData().AreaId)
        return {};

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
    Data<AreasData>().lastGiftedArea = CurrentAreaData().AreaId;
    for (auto& reward : rewards)
        reward.Assign(RewardSource::AreaCompletion);
    return rewards;
}

// Keeps the finished room as the player has furnished it, and starts the next one, which is still empty. `current` is the finished room, or
// an empty record for a new player.
void AreasModel::StartNextArea(::CurrentAreaData& current) {
    auto* nextArea = Settings().GetAreaSettings(current.AreaId + 1);
    if (!nextArea)
        return;

    // A new player has never paid other prices than today's. For all others, AreaModelStateFixer handles changed prices at the login.
    bool isFirstArea = current.AreaId == 0;
    if (isFirstArea)
        Data<AreasData>().pricesVersion = Settings().PricesVersion();
    if (!current.userCompletedTasks.empty())
        Data<AreasData>().completedAreasPresets.push_back({current.AreaId, std::move(current.userCompletedTasks)});
    current = {nextArea->Id, nextArea->AreaVersion, nextArea->GetStartingTasks(), {}};

    ArenaUnlocked.Raise();
    AnalyticsTracker::LogEvent("StartNewArea", {{"areaId", Compose(current.AreaId)}});
}

// Removes all furniture from the current room, but gives no stars back. Only for tests and the developers' menu.
void AreasModel::StartOver() {
    auto& current = CurrentAreaData();
    if (auto* settings = current.Settings()) {
        current.userCompletedTasks.clear();
        current.activeTasks = settings->GetStartingTasks();
        Data<AreasData>().lastGiftedArea = 0;
    }
    SaveState();
}

// Furnishes the rooms as if the player had won this many levels, and had spent all stars at once. Used by tests, and by options that
// start the game at a later level.
void AreasModel::FurnishForWonLevels(int wonLevels) {
    Data<AreasData>() = {};
    auto& current = CurrentAreaData();
    int64_t starsLeft = wonLevels;
    do {
        StartNextArea(current);
        for (int id : current.Settings()->GetTasksInCompletionOrder()) {
            auto* task = current.GetTaskSettings(id);
            if (task->Price > starsLeft || !task->IsEligibleToShow(current.CompletedIds()))
                continue;

            starsLeft -= task->Price;
            current.userCompletedTasks.push_back(task->AutoComplete());
            std::erase(current.activeTasks, id);
            for (auto* newTask : GetNewTasks(current, id))
                current.activeTasks.push_back(newTask->Id);
        }
    } while (CanStartNextArea());  // false if the stars weren't enough to finish the room
    if (current.IsCompleted())
        Data<AreasData>().lastGiftedArea = current.AreaId;

    int64_t missingStars = starsLeft - WalletModel::Instance().Stars();
    WalletModel::Instance().AddStars(missingStars);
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

// The player chooses another variant of a piece that is already built, for example another colour.
const OneAreaCompletedTask* AreasModel::UpdateTaskChoice(int64_t areaId, int taskId, int choiceId, std::string_view source) {
    auto* tasks = GetCompletedTasks(areaId);
    if (!tasks)
        return nullptr;
    auto task = std::find_if(tasks->begin(), tasks->end(), [=](auto& completedTask) { return completedTask.TaskId == taskId; });
    if (task == tasks->end())
        return nullptr;

    task->ChoiceId = choiceId;
    AnalyticsTracker::LogEvent("AreaTaskEditChoice",
                               {{"areaId", areaId}, {"taskId", taskId}, {"choiceId", choiceId}, {"source", std::string(source)}});
    SaveState();
    return &*task;
}

// Adapts the pieces of finished rooms to the settings, because an update may have added or removed some. New pieces get their default
// variant. So do pieces from older versions of the game, which didn't save variants.
bool AreasModel::AutoCompletePreviousRooms() {
    auto& presets = Data<AreasData>().completedAreasPresets;
    bool isChanged = false;
    for (int64_t areaId = 1; areaId < CurrentAreaData().AreaId; ++areaId) {
        auto* area = Settings().GetAreaSettings(areaId);
        if (!area)
            break;

        auto* preset = GetPresetForArea(areaId);
        if (!preset)
            preset = &presets.emplace_back(AreaCompletionPreset{areaId, {}});
        auto& completedTasks = preset->completedTasks;
        std::vector<int32_t> completedIds;
        for (auto& completedTask : completedTasks)
            completedIds.push_back(completedTask.TaskId);
        auto isCompleted = [&](auto& task) { return Contains(completedIds, task.Id); };
        bool hasSameTasks = static_cast<int>(completedIds.size()) == area->GetNumberOfAllTasks() &&
                            std::all_of(area->Graph.begin(), area->Graph.end(), isCompleted);
        if (!hasSameTasks) {
            auto earlierTasks = std::exchange(completedTasks, area->GetAutoCompletedTasks());
            for (auto& task : completedTasks)
                for (auto& earlierTask : earlierTasks)
                    if (earlierTask.TaskId == task.TaskId)
                        task = earlierTask;  // keeps the variant that the player has chosen
            isChanged = true;
        }

        for (auto& completedTask : completedTasks) {
            auto* task = area->GetTaskSettings(completedTask.TaskId);
            bool lacksChoice = task && task->HasChoices() && completedTask.ChoiceId == OneAreaTaskSettings::NoChoice;
            if (lacksChoice) {
                completedTask = task->AutoComplete();
                isChanged = true;
            }
        }
    }
    return isChanged;
}

// ---- Missing pieces

// Returns the pieces of furniture that are still missing in the current room, also those that can't be bought yet.
std::vector<const OneAreaTaskSettings*> AreasModel::GetAllUncompletedTaskSettings(bool sortInCompletionOrder) const {
    auto& current = CurrentAreaData();
    auto* settings = current.Settings();
    if (!settings)
        return {};

    std::vector<const OneAreaTaskSettings*> tasks;
    if (sortInCompletionOrder) {
        for (int id : settings->GetTasksInCompletionOrder())
            tasks.push_back(settings->GetTaskSettings(id));
    } else {
        for (auto& task : settings->Graph)
            tasks.push_back(&task);
    }
    std::erase_if(tasks, [&](auto* task) { return current.HasCompletedTask(task->Id); });
    return tasks;
}

int64_t AreasModel::GetTasksSumStars(const std::vector<const OneAreaTaskSettings*>& tasks) {
    int64_t stars = 0;
    for (auto* task : tasks)
        stars += task->Price;
    return stars;
}

// Returns how many pieces of furniture the player can buy now with the stars in the wallet.
int AreasModel::GetNumberOfClaimableTasks() const {
    auto& current = CurrentAreaData();
    int count = 0;
    for (int id : current.activeTasks) {
        auto* task = current.GetTaskSettings(id);
        if (task && !current.HasCompletedTask(id) && task->Price <= WalletModel::Instance().Stars())
            ++count;
    }
    return count;
}

// Returns the pieces whose prices the room shows. The player taps a price to furnish the room.
std::vector<const OneAreaTaskSettings*> AreasModel::GetTasksWithPrices() const {
    // After a new player's first purchase, hide the prices until the next level is won.
    bool isFirstStarSpent = ProgressionModel::Instance().CurrentUserJourneyLevel() == 2 && WalletModel::Instance().Stars() == 0;
    if (isFirstStarSpent)
        return {};

    auto& current = CurrentAreaData();
    std::vector<const OneAreaTaskSettings*> tasks;
    for (int id : current.activeTasks)
        if (auto* task = current.GetTaskSettings(id))
            tasks.push_back(task);
    return tasks;
}

// Returns whether to show the button that buys all missing pieces of the room at once. In a room with only one piece, this button replaces
// the piece's own one. So it is shown there even if the player has too few stars.
bool AreasModel::CanFullyComplete() const {
    auto missingTasks = GetAllUncompletedTaskSettings(/*sortInCompletionOrder=*/false);
    if (missingTasks.empty())
        return false;

    bool hasOnlyOnePiece = CurrentAreaData().TotalTasks() == 1;
    if (hasOnlyOnePiece)
        return true;
    return missingTasks.size() > 1 && WalletModel::Instance().Stars() >= GetTasksSumStars(missingTasks);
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
        if (areas.CanStartNextArea() || (areas.CanFullyComplete() && areas.HasTasksForClaim()))
            return BadgeData::RedMark();
        return BadgeData{.Amount = areas.GetNumberOfClaimableTasks()};
    })
