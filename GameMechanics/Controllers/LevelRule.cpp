#include "GameMechanics/Controllers/LevelRule.h"

#include <algorithm>

namespace {
std::vector<LevelRules::Kind>& Kinds() {
    static std::vector<LevelRules::Kind> kinds;
    return kinds;
}
}  // namespace

const std::vector<LevelRules::Kind>& LevelRules::All() { return Kinds(); }

bool LevelRules::Add(Kind kind) {
    auto& kinds = Kinds();
    auto firstLater = std::find_if(kinds.begin(), kinds.end(), [&](auto& other) { return other.place > kind.place; });
    kinds.insert(firstLater, kind);
    return true;
}
