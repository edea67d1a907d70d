#include "View/Areas/AreaController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Areas/AreasModel.h"

COMPONENT(AreaController, Component, area3DHolder)

void AreaController::OnStarted() {
    Initialize();
    AreasModel::Instance().ModelUpdated.Subscribe(*this, &AreaController::Refresh);
}

void AreaController::Initialize() {
    area3DView = AreaView::Place(AreasModel::Instance().CurrentAreaData().Settings(), area3DHolder);
    Refresh();
}

void AreaController::Refresh() {
    if (!area3DView)
        return;
    auto& current = AreasModel::Instance().CurrentAreaData();
    area3DView->InitializeProgress(current);
    area3DView->ShowTags(current);
}
