#include "Model/BaseModel.h"

#include "Model/ModelOrder.h"
#include "Model/Save/SaveGameManager.h"
#include "Utility/Registrations.h"

#include <stdexcept>

static auto& RegisteredModels() {
    static auto& models = *new Registrations<Model& (*)()>(EnumeratorNames<ModelOrder>());
    return models;
}

bool Model::Register(ModelOrder place, Model& (*instance)()) { return RegisteredModels().Add(place, instance); }

std::vector<Model*> Model::All() {
    std::vector<Model*> models;
    for (auto& entry : RegisteredModels())
        models.push_back(&entry.value());
    return models;
}

void Model::SaveState() { SaveGameManager::Instance().Save(/*saveToServer=*/true); }

UserData& Model::Document() {
    if (UserData::Current)
        return *UserData::Current;
    throw std::logic_error("there is no player's document yet");
}
