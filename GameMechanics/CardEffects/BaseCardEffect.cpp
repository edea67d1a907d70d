#include "GameMechanics/CardEffects/BaseCardEffect.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/SolitaireEngine.h"

bool BaseCardEffect::IsActive() const { return !IsDeactivated && MyCard && !MyCard->IgnoreEffectUpdate; }
int BaseCardEffect::GoalCount() const { return MyCard && MyCard->InTable(); }
int BaseCardEffect::GetPropellerWeight() const { return MyCard ? MyCard->Controller.Context.PropellerHelper.GetWeight(EffectType()) : 1; }
