#include "View/Level/Mechanics/PropellerCard/PropellerCardCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(PropellerCardCardViewRenderer, CardViewRenderer, chopperImage)
