#include "Engine/Effects/ColourEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(ColourEffect, ImageEffect, mode)

void ColourEffect::Change(QuadEffect& effect) const { effect.Grey(effectFactor); }
