#include "View/Level/Moves/MoveViews.h"

#include "GameMechanics/UserActions/BaseUserAction.h"
#include "Utility/Log.h"

#include <typeindex>
#include <unordered_map>
#include <vector>

namespace {
struct Registry {
    std::vector<MoveViews::Kind> kinds;
    std::unordered_map<std::type_index, const MoveViews::Kind*> byClass;  // also contains moves that are shown like their base class
};
Registry& GetRegistry() {
    static Registry registry;
    return registry;
}

// Finds the routine of the base class. Called once for each class of moves that has no routine of its own.
const MoveViews::Kind* FindBase(BaseUserAction& move) {
    const MoveViews::Kind* found = nullptr;
    for (auto& kind : GetRegistry().kinds) {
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
    GetRegistry().kinds.push_back(kind);
    return true;
}

// Returns the routine that shows this move on the screen, or nothing if there is nothing to show.
std::optional<Routine> MoveViews::Create(BaseUserAction& move, LevelViewController& level) {
    // Fill byClass in the first call, and not while MOVE_VIEW adds the routines to `kinds`: it points to entries of this vector, which move
    // in memory when the vector grows.
    auto& [kinds, byClass] = GetRegistry();
    if (byClass.empty()) {
        for (auto& kind : kinds) {
            bool isAdded = byClass.emplace(*kind.type, &kind).second;
            if (!isAdded)
                LogError(Compose("two views for ", kind.type->name()));
        }
    }

    auto found = byClass.find(typeid(move));
    if (found == byClass.end())
        found = byClass.emplace(typeid(move), FindBase(move)).first;
    auto* kind = found->second;
    if (!kind)
        return std::nullopt;
    return kind->show(move, level);
}
