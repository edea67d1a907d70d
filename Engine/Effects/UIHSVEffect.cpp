#include "Engine/Effects/UIHSVEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

#include <cmath>

COMPONENT(UIHSVEffect, ImageEffect, hueShift, saturation, value)

void UIHSVEffect::Change(QuadEffect& effect) const {
    effect.AdjustHsv(hueShift * effectFactor, std::lerp(1, saturation, effectFactor), std::lerp(1, value, effectFactor));
}
