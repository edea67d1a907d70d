#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool Dig(SimulatedPlayer& player) {
    auto& garden = HiddenGardenModel::Instance();
    if (auto gifts = garden.ClaimLastGardens(); !gifts.empty()) {
        player.Receive(gifts);
        return true;
    }
    if (!garden.IsActive())
        return false;
    for (auto tables = garden.State()->settings->tables; auto& table : tables)
        if (auto pot = garden.Claim(table.stage); !pot.empty()) {
            player.Receive("pot", garden.Id(), table.stage, pot);
            return true;
        }
    if (garden.IsFullyCompleted() || garden.Currency() <= 0)
        return false;
    std::vector<CellId> closed;
    for (auto& cell : garden.State()->CurrentTable->Cells)
        if (!cell.Open)
            closed.push_back(cell.Id());
    garden.OnCellClicked(player.random.Pick(closed));
    return true;
}

VISIT(HiddenGarden, Dig)
PROGRESS(HiddenGarden, data.Get<std::optional<HiddenGardenState>>(),
         Compose(state.CurrentTableNum, ' ', state.TotalGlovesEarned, ' ', ToJson(state.ClaimedRewards),
                 data.Get<WalletData>().HiddenGardenWallet.Amount))
