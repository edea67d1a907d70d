#include "Features/Areas/AreaModelStateFixer.h"

#include "Features/Areas/AreasModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

#include <algorithm>

// Each of these functions reads the current room from `userData` again, because an earlier fix may have replaced the room.
namespace {
int64_t WonLevels() { return ProgressionModel::Instance().WonLevels(); }

void SetStars(int64_t stars) { WalletModel::Instance().Wallet().Stars.Amount = stars; }

bool FixEmptyRoomData(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    if (rooms.CurrentAreaData.AreaId != 0)
        return false;

    rooms = {};
    AreasModel::Instance().StartNextArea(rooms.CurrentAreaData);
    SetStars(WonLevels());
    return true;
}

// Removes all built pieces from the current room, and gives the player their stars back.
void ForceNewArea(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    rooms.CurrentAreaData = {.AreaId = rooms.CurrentAreaData.AreaId - 1};
    AreasModel::Instance().StartNextArea(rooms.CurrentAreaData);
    SetStars(WonLevels() - rooms.CalculateSpentStars());
}

bool CleanCurrentAreaData(UserData& userData) {
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    auto oldRoom = current;
    std::erase_if(current.activeTasks, [&](int id) { return !current.GetTaskSettings(id) || current.HasCompletedTask(id); });
    std::erase_if(current.userCompletedTasks, [&](auto& task) { return !current.GetTaskSettings(task.TaskId); });

    // An update may have added new pieces. If all pieces that they need are completed, they can be built now.
    auto completedIds = current.CompletedIds();
    for (auto& task : current.Settings()->Graph) {
        bool canBeBuilt = !current.HasCompletedTask(task.Id) && task.IsEligibleToShow(completedIds);
        bool isActive = std::find(current.activeTasks.begin(), current.activeTasks.end(), task.Id) != current.activeTasks.end();
        if (canBeBuilt && !isActive)
            current.activeTasks.push_back(task.Id);
    }
    return !SameRecords(oldRoom, current);
}

// After a change of prices, the player keeps all pieces. The player pays nothing for pieces that cost more now, and gets back the
// difference for pieces that cost less.
bool UpdateSavedStars(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    int32_t version = AreaSettings::Instance().PricesVersion;
    if (rooms.pricesVersion == version)
        return false;
    rooms.pricesVersion = version;

    auto surplusStars = WalletModel::Instance().Stars() + rooms.CalculateSpentStars() - WonLevels();
    auto savedStars = rooms.savedStars + surplusStars;
    rooms.savedStars = std::max<int64_t>(0, savedStars);
    if (savedStars < 0)
        SetStars(WalletModel::Instance().Stars() - savedStars);
    return true;
}

bool UpgradeCurrentAreaVersion(UserData& userData) {
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    if (current.AreaVersion == current.Settings()->AreaVersion)
        return false;
    ForceNewArea(userData);
    return true;
}

// Each won level gives one star. If the stars in the wallet plus the spent stars don't equal the number of won levels,
// starts the current room again.
bool ShouldUpdateStars(UserData& userData) {
    auto totalStars = WalletModel::Instance().Stars() + userData.Get<AreasData>().CalculateSpentStars();
    if (totalStars == WonLevels())
        return false;

    ForceNewArea(userData);
    return true;
}
}  // namespace

bool AreaModelStateFixer::FixIfNeeded(UserData& userData) {
    bool isFixed = FixEmptyRoomData(userData);
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    if (!current.Settings()) {
        AnalyticsTracker::LogError(Compose("there is no room ", current.AreaId, " in this version of the game"));
        return isFixed;
    }

    isFixed |= CleanCurrentAreaData(userData);
    isFixed |= UpdateSavedStars(userData);
    isFixed |= UpgradeCurrentAreaVersion(userData);
    isFixed |= ShouldUpdateStars(userData);
    return isFixed;
}
