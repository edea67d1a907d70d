#include "Features/Collection/PuzzleCollectionState.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/User/UserModel.h"
#include "Records/Rewards/RewardSource.h"
#include "View/Debug/DebugPopup.h"

#include <algorithm>
#include <cstdlib>

DEBUG_COMMAND("Kill Collection", [] {
    UserData::Current->Get<std::optional<PuzzleCollectionState>>().reset();
    UserModel::Instance().SaveState();
    DebugPopup::Relogin();
})

static void OpenPack(RewardType type, const std::string& pieces) {
    int count = std::clamp(std::atoi(pieces.c_str()), 0, 1000);
    if (count > 0)
        Reward{type, count, 0, {}}.Assign(RewardSource::Debug);
}

DEBUG_COMMAND("Album Pieces", [] {
    DebugInputPopup::Show("How many?",
                          {PopupManager::Instance(), [](const std::string& pieces) { OpenPack(RewardType::CollectionPiece, pieces); }});
})
DEBUG_COMMAND("New Album Pieces", [] {
    DebugInputPopup::Show("How many?",
                          {PopupManager::Instance(), [](const std::string& pieces) { OpenPack(RewardType::CollectionNewPiece, pieces); }});
})
