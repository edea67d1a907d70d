/*
 * Registers the cloud view with canvasGroup, which it inherits from FadingElementViewRenderer.
 */
#include "View/Level/Mechanics/Semaphore/SemaphoreCloudViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(SemaphoreCloudViewRenderer, TableViewRenderer, canvasGroup)
