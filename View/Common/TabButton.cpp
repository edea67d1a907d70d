#include "View/Common/TabButton.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(TabButton, Component, myImage, myName, normalStateSprite, selectedStateSprite, Select, Deselect)
