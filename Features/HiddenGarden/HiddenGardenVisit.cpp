#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// A simulated player does one thing in the garden game: collects the gifts of an earlier event or of a finished bed, or pays a glove to
// remove the grass from a random cell. Returns false if there is nothing to do.
static bool Dig(SimulatedPlayer& player) {
    auto& garden = HiddenGardenModel::Instance();
    auto lastGifts = garden.ClaimLastGardens();
    if (!lastGifts.empty()) {
        player.Receive(lastGifts);
        return true;
    }
    if (!garden.IsActive())
        return false;

    auto tables = garden.State()->settings->tables;
    for (auto& table : tables) {
        auto gifts = garden.Claim(table.stage);
        if (!gifts.empty()) {
            // Reports the gifts with the event and the bed, because the player may get them only once.
            player.Receive("pot", garden.Id(), table.stage, gifts);
            return true;
        }
    }

    if (garden.IsFullyCompleted() || garden.Currency() <= 0)
        return false;
    std::vector<CellId> closedCells;
    for (auto& cell : garden.State()->CurrentTable->Cells)
        if (!cell.Open)
            closedCells.push_back(cell.Id());
    garden.OnCellClicked(player.random.Pick(closedCells));
    return true;
}

VISIT(HiddenGarden, Dig)
PROGRESS(HiddenGarden, data.Get<std::optional<HiddenGardenState>>(),
         Compose(state.CurrentTableNum, ' ', state.TotalGlovesEarned, ' ', ToJson(state.ClaimedRewards),
                 data.Get<WalletData>().HiddenGardenWallet.Amount))
