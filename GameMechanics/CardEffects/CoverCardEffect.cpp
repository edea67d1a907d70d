#include "GameMechanics/CardEffects/CoverCardEffect.h"

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/CoverCardAction.h"
#include "Utility/Log.h"

#include <algorithm>

CoverCardEffect::CoverCardEffect(CardEffectSettings& settings, Card& card)
    : BaseCardEffect(settings, card),
      LayerCount(std::max(settings.Parameter, 1)) {}

bool CoverCardEffect::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && LayerCount > 0; }

std::string CoverCardEffect::Describe() const { return Compose("layers ", LayerCount); }

bool CoverCardEffect::CanBeUsedByBooster(RewardType) const { return MyCard->IsOpen(); }
bool CoverCardEffect::CanBeUsedByPowerUp(RewardType) const { return MyCard->IsOpen(); }

BaseUserAction* CoverCardEffect::CreateOverrideBaseAction() {
    auto& engine = MyCard->Controller;
    return &engine.Make<CoverCardAction>(*this, *MyCard, engine.WastePileController.GetTopItem());
}
