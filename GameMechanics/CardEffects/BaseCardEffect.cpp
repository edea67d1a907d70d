#include "GameMechanics/CardEffects/BaseCardEffect.h"

#include "GameMechanics/Cards/Card.h"

bool BaseCardEffect::IsActive() const { return !IsDeactivated && MyCard && !MyCard->IgnoreEffectUpdate; }
int BaseCardEffect::GoalCount() const { return MyCard && MyCard->InTable(); }
