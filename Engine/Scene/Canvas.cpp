#include "Engine/Scene/Canvas.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(Canvas, Component, overrideSorting, sortingOrder)
COMPONENT(Raycaster, Component)

void Canvas::OnEnabled() { _all.push_back(this); }
void Canvas::OnDisabled() { std::erase(_all, this); }
