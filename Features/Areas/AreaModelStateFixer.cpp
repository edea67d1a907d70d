#include "Features/Areas/AreaModelStateFixer.h"

#include "Features/Areas/AreasModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Contains.h"
#include "Utility/Log.h"

#include <algorithm>

// Players buy furniture for stars, and each won level gives one star. So the stars in the wallet plus the spent stars must always equal the
// number of won levels.
//
// Each of these functions reads the current room from `userData` again, because an earlier fix may have replaced the room.
namespace {
int64_t WonLevels() { return ProgressionModel::Instance().WonLevels(); }

void SetStars(int64_t stars) { WalletModel::Instance().Wallet().Stars.Amount = stars; }

// Gives the player the first room if the player has none yet.
bool FixEmptyRoomData(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    bool hasRoom = rooms.CurrentAreaData.AreaId != 0;
    if (hasRoom)
        return false;

    rooms = {};
    AreasModel::Instance().StartNextArea(rooms.CurrentAreaData);
    SetStars(WonLevels());  // one star for each won level, because no star is spent yet
    return true;
}

// Removes all built pieces from the current room, and gives the player their stars back.
void ForceNewArea(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    rooms.CurrentAreaData = {.AreaId = rooms.CurrentAreaData.AreaId - 1};  // so that the same room is the next one
    AreasModel::Instance().StartNextArea(rooms.CurrentAreaData);
    SetStars(WonLevels() - rooms.CalculateSpentStars());
}

// Adapts the current room to the settings, in which an update may have added or removed pieces of furniture.
bool CleanCurrentAreaData(UserData& userData) {
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    auto oldRoom = current;
    std::erase_if(current.activeTasks, [&](int id) { return !current.GetTaskSettings(id) || current.HasCompletedTask(id); });
    std::erase_if(current.userCompletedTasks, [&](auto& task) { return !current.GetTaskSettings(task.TaskId); });

    // An update may have added new pieces. If all pieces that they need are completed, they can be built now.
    auto completedIds = current.CompletedIds();
    for (auto& task : current.Settings()->Graph) {
        bool canBeBuilt = !current.HasCompletedTask(task.Id) && task.IsEligibleToShow(completedIds);
        bool isActive = Contains(current.activeTasks, task.Id);
        if (canBeBuilt && !isActive)
            current.activeTasks.push_back(task.Id);
    }
    return !SameRecords(oldRoom, current);
}

// After a change of prices, the player keeps all pieces. The player pays nothing for pieces that cost more now, and gets back the
// difference for pieces that cost less.
bool UpdateSavedStars(UserData& userData) {
    auto& rooms = userData.Get<AreasData>();
    int32_t version = AreaSettings::Instance().PricesVersion();
    if (rooms.pricesVersion == version)
        return false;
    rooms.pricesVersion = version;

    // Each won level has given one star, so the stars in the wallet and the spent ones should equal the won levels. CalculateSpentStars()
    // uses the new prices, and subtracts the savedStars of earlier changes. So any difference comes from this change.
    auto priceIncrease = WalletModel::Instance().Stars() + rooms.CalculateSpentStars() - WonLevels();

    // `savedStars` is how much more the built pieces cost today than the player has paid for them.
    auto savedStars = rooms.savedStars + priceIncrease;
    rooms.savedStars = std::max<int64_t>(0, savedStars);
    bool hasPaidTooMuch = savedStars < 0;
    if (hasPaidTooMuch)
        SetStars(WalletModel::Instance().Stars() - savedStars);  // gives the difference back, because savedStars is negative
    return true;
}

// Empties the current room if the settings have a new version of it, and gives the player the stars back.
bool UpgradeCurrentAreaVersion(UserData& userData) {
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    if (current.AreaVersion == current.Settings()->AreaVersion)
        return false;
    ForceNewArea(userData);
    return true;
}

// Despite its name, this function changes the data: it starts the current room again if the player has more or fewer stars than the won
// levels have given. UpdateSavedStars has already corrected the stars after a change of prices.
bool ShouldUpdateStars(UserData& userData) {
    auto totalStars = WalletModel::Instance().Stars() + userData.Get<AreasData>().CalculateSpentStars();
    if (totalStars == WonLevels())
        return false;

    ForceNewArea(userData);
    return true;
}
}  // namespace

// Repairs the player's room at each login, and returns whether anything was changed.
bool AreaModelStateFixer::FixIfNeeded(UserData& userData) {
    bool isFixed = FixEmptyRoomData(userData);
    auto& current = userData.Get<AreasData>().CurrentAreaData;
    if (!current.Settings()) {
        AnalyticsTracker::LogError(Compose("there is no room ", current.AreaId, " in this version of the game"));
        return isFixed;
    }

    isFixed |= CleanCurrentAreaData(userData);
    isFixed |= UpdateSavedStars(userData);  // corrects the stars after a change of prices, so that the player keeps the room
    isFixed |= UpgradeCurrentAreaVersion(userData);
    isFixed |= ShouldUpdateStars(userData);  // must come last, because it empties the room if the stars are still wrong
    return isFixed;
}
