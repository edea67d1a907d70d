#include "View/Common/ButtonWithHolder.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(ButtonWithHolder, Component, mainButton)
