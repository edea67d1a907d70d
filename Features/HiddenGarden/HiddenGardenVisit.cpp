#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Players/EventVisit.h"

static bool Dig(EventGuest& guest) {
    auto& garden = HiddenGardenModel::Instance();
    if (!garden.IsActive())
        return false;
    for (auto tables = garden.State()->settings->tables; auto& table : tables)
        if (auto pot = garden.Claim(table.stage); !pot.empty()) {
            guest.Receive("pot", garden.Id(), table.stage, pot);
            return true;
        }
    if (garden.IsFullyCompleted() || garden.Currency() <= 0)
        return false;
    std::vector<CellId> closed;
    for (auto& cell : garden.State()->CurrentTable->Cells)
        if (!cell.Open)
            closed.push_back(cell.Id());
    garden.OnCellClicked(guest.random.Pick(closed));
    return true;
}

EVENT_VISIT(HiddenGarden, 13, Dig)
