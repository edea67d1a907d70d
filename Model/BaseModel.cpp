#include "Model/BaseModel.h"

#include "Model/Save/SaveGameManager.h"
#include "Utility/ClassName.h"
#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

namespace {
struct Entry {
    double place;
    Model& (*instance)();
};

std::vector<Entry>& Entries() {
    static auto& entries = *new std::vector<Entry>;
    return entries;
}
}  // namespace

bool Model::Enter(double place, Model& (*instance)()) {
    auto& entries = Entries();
    auto next = std::upper_bound(entries.begin(), entries.end(), place, [](double place, auto& entry) { return place < entry.place; });
    entries.insert(next, {place, instance});
    return true;
}

std::vector<Model*> Model::All() {
    std::vector<Model*> models;
    double last = 0;
    for (auto& entry : Entries()) {
        models.push_back(&entry.instance());
        if (std::exchange(last, entry.place) == entry.place)
            throw std::logic_error(Compose("the place of ", ClassNameOf(*models.back()), " is taken"));
    }
    return models;
}

void Model::SaveState() { SaveGameManager::Instance().Save(true); }

UserData& Model::Document() {
    if (UserData::Current)
        return *UserData::Current;
    throw std::logic_error("there is no player's document yet");
}
