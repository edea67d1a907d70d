#include "GameMechanics/CardEffects/CoverCardEffect.h"

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/CoverCardAction.h"

#include <algorithm>

CoverCardEffect::CoverCardEffect(const CardEffectSettings& settings, Card& card)
    : BaseCardEffect(settings, card),
      LayerCount(std::max(settings.Parameter, 1)) {}

bool CoverCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && LayerCount > 0; }

BaseUserAction* CoverCardEffect::CreateOverrideBaseAction() {
    auto& engine = MyCard->Controller;
    return &engine.Make<CoverCardAction>(*this, *MyCard, engine.WastePileController.GetTopItem());
}
