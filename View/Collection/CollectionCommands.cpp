#include "Features/Collection/PuzzleCollectionState.h"
#include "Model/User/UserModel.h"
#include "View/Debug/DebugPopup.h"

DEBUG_COMMAND(35, "Kill Collection", [] {
    UserData::Current->Get<std::optional<PuzzleCollectionState>>().reset();
    UserModel::Instance().SaveState();
    DebugPopup::Relogin();
})
