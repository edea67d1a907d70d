/*
 * Registers the effect view under its base class, without listing fields.
 */
#include "View/Level/Mechanics/Semaphore/SemaphoreCloudHiddenEffectView.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(SemaphoreCloudHiddenEffectView, BaseCardEffectView)
