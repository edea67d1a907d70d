#include "View/Level/Mechanics/Propeller/PropellerCardCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(PropellerCardCardViewRenderer, CardViewRenderer, chopperImage)
