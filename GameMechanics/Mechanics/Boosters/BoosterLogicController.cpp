#include "GameMechanics/Mechanics/Boosters/BoosterLogicController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

#include <algorithm>

LEVEL_RULE(BoosterLogicController, LevelRulePlace::Boosters)

BoosterLogicController::BoosterLogicController(SolitaireEngine& engine) : LevelRule(engine) {
    for (auto type : engine.LevelConfig().LevelWallet.BoostersUnlimited)
        _free.push_back(type);
}

std::string BoosterLogicController::Describe() const {
    auto free = _free;
    std::sort(free.begin(), free.end());
    std::string text = "free boosters";
    for (auto type : free)
        text += Compose(' ', NameOf(type));
    return text;
}
