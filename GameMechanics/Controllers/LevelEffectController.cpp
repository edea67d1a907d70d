#include "GameMechanics/Controllers/LevelEffectController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/KindTable.h"

LEVEL_RULE(LevelEffectController, LevelRulePlace::LevelEffects)

static constinit KindTable<LevelEffectType, LevelEffectController::Make, 4> kinds;

bool LevelEffectController::Add(LevelEffectType type, Make make) { return kinds.Add(type, make); }

LevelEffectController::LevelEffectController(SolitaireEngine& engine) : LevelRule(engine) {
    for (auto& settings : engine.LevelConfig().LevelSettings.Board.LevelEffects)
        if (auto* make = kinds.Find(settings.LevelEffectType))
            ActiveEffects.push_back(&(*make)(engine, settings));
}

BaseLevelEffect* LevelEffectController::GetEffect(LevelEffectType type) const {
    for (auto* effect : ActiveEffects)
        if (effect->MySettings.LevelEffectType == type)
            return effect;
    return nullptr;
}

std::string LevelEffectController::Describe() const {
    std::string text;
    for (auto* effect : ActiveEffects)
        text += effect->Describe();
    return text;
}

void LevelEffectController::OnTableInitialized() {
    for (auto* effect : ActiveEffects)
        effect->OnTableInitialized();
}

void LevelEffectController::OnUndoAction(BaseUndoAction& undo) {
    for (auto* effect : ActiveEffects)
        effect->OnUndoAction(undo);
}

void LevelEffectController::AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    for (auto* effect : ActiveEffects)
        effect->AddAutoCompleteActions(owner, actions);
}
