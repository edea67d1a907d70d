// Commands of the developers' menu that change the player's rooms. Each ends with a new login, which corrects the number of stars.

#include "Features/Areas/AreasModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserData.h"
#include "Model/Wallet/WalletModel.h"
#include "View/Debug/DebugPopup.h"

#include <charconv>

static AreasModel& Areas() { return AreasModel::Instance(); }

// Also sets the player's stars to what is left after paying for the room. If the stars didn't add up to the won levels, the next login
// would empty the room.
static void CompleteCurrentRoom(int64_t id) {
    auto* area = AreasModel::Settings().GetAreaSettings(id);
    if (!area)
        return;

    auto allPieces = area->GetAutoCompletedTasks();
    Areas().CurrentAreaData() = {id, area->AreaVersion, /*activeTasks=*/{}, allPieces};  // no piece is left that could be built

    auto remainingStars = ProgressionModel::Instance().WonLevels() - UserData::Current->Get<AreasData>().CalculateSpentStars();
    auto& wallet = WalletModel::Instance();
    wallet.AddStars(remainingStars - wallet.Stars());

    Areas().SaveState();
    DebugPopup::Relogin();
}

// Empties the room with this number and all later ones, and lets the player furnish it again.
static void ChangeRoom(const std::string& text) {
    int64_t id = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    bool isNumber = error == std::errc() && end == text.data() + text.size();
    if (!isNumber || !AreasModel::Settings().GetAreaSettings(id))
        return;

    std::erase_if(UserData::Current->Get<AreasData>().completedAreasPresets, [=](auto& preset) { return preset.areaId >= id; });
    Areas().CurrentAreaData().AreaId = id;
    Areas().StartOver();
    DebugPopup::Relogin();
}

DEBUG_COMMAND("Unlock all rooms", [] { CompleteCurrentRoom(static_cast<int64_t>(AreasModel::Settings().NumberOfAreas())); })
DEBUG_COMMAND("Reset Current Room", [] {
    Areas().StartOver();
    DebugPopup::Relogin();
})
DEBUG_COMMAND("Reset All Rooms", [] {
    UserData::Current->Get<AreasData>() = {};
    Areas().StartNextArea(Areas().CurrentAreaData());
    Areas().SaveState();
    DebugPopup::Relogin();
})
DEBUG_COMMAND("Change Room", [] { DebugInputPopup::Show("Enter New Room", {PopupManager::Instance(), ChangeRoom}); })
