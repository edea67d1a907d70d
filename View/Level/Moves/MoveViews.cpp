#include "View/Level/Moves/MoveViews.h"

#include "GameMechanics/UserActions/BaseUserAction.h"
#include "Utility/Log.h"

#include <typeindex>
#include <unordered_map>
#include <vector>

namespace {
struct Table {
    std::vector<MoveViews::Kind> kinds;
    std::unordered_map<std::type_index, const MoveViews::Kind*> byClass;  // also contains moves that are shown like their base class
};
Table& All() {
    static Table table;
    return table;
}

// Finds the routine of the base class. Called once for each class of moves that has no routine of its own.
const MoveViews::Kind* FindBase(BaseUserAction& move) {
    const MoveViews::Kind* found = nullptr;
    for (auto& kind : All().kinds) {
        if (!kind.fits(move))
            continue;
        if (found)
            LogError(Compose(typeid(move).name(), " needs its own MOVE_VIEW: it fits ", found->type->name(), " and ", kind.type->name()));
        else
            found = &kind;
    }
    return found;
}
}  // namespace

bool MoveViews::Add(const Kind& kind) {
    All().kinds.push_back(kind);
    return true;
}

std::optional<Routine> MoveViews::Create(BaseUserAction& move, LevelViewController& level) {
    auto& [kinds, byClass] = All();
    if (byClass.empty())
        for (auto& kind : kinds)
            if (!byClass.emplace(*kind.type, &kind).second)
                LogError(Compose("two views for ", kind.type->name()));
    auto known = byClass.find(typeid(move));
    if (known == byClass.end())
        known = byClass.emplace(typeid(move), FindBase(move)).first;
    return known->second ? std::optional(known->second->show(move, level)) : std::nullopt;
}
