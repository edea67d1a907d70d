#include "Engine/Layout/LayoutElement.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(LayoutElement, Component, preferredWidth, preferredHeight, ignoreLayout)
