#include "View/Areas/AreaPropScaleAnimation.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AreaPropScaleAnimation, AreaPropAnimationBase, animationDuration, startValue, easing)
