#include "Model/BaseModel.h"

#include "Model/Save/SaveGameManager.h"
#include "Utility/ByPlace.h"

#include <stdexcept>

static auto& Entries() {
    static auto& entries = *new ByPlace<Model& (*)()>("models");
    return entries;
}

bool Model::Enter(double place, const char* name, Model& (*instance)()) { return Entries().Enter(place, name, instance); }

std::vector<Model*> Model::All() {
    std::vector<Model*> models;
    for (auto& entry : Entries())
        models.push_back(&entry.value());
    return models;
}

void Model::SaveState() { SaveGameManager::Instance().Save(true); }

UserData& Model::Document() {
    if (UserData::Current)
        return *UserData::Current;
    throw std::logic_error("there is no player's document yet");
}
