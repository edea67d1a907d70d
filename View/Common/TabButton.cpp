#include "View/Common/TabButton.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(TabButton, Component, myImage, normalStateSprite, selectedStateSprite, Select, Deselect)
