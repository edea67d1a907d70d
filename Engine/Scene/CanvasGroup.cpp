#include "Engine/Scene/CanvasGroup.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(CanvasGroup, Component, alpha, interactable, blocksTouches)
