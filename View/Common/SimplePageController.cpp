#include "View/Common/SimplePageController.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(SimplePageController, Component, selected, deselected)

void SimplePageController::Show(bool isSelected) {
    selected->SetEnabled(isSelected);
    deselected->SetEnabled(!isSelected);
}
