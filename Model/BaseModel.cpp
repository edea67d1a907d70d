#include "Model/BaseModel.h"

#include "Model/Save/SaveGameManager.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"

#include <stdexcept>

void Model::SaveState() { SaveGameManager::Instance().Save(true); }

UserData* Model::FindData() { return UserStateModel::Instance().Data.get(); }

UserData& Model::Data() {
    if (auto* data = FindData())
        return *data;
    throw std::logic_error("there is no player's document yet");
}
