#include "Features/PiggyBank/PiggyBankState.h"
#include "Players/Progress.h"
#include "Utility/Log.h"

// The piggy bank needs no VISIT: won levels fill it, and `VISIT(Store, …)` buys it.
PROGRESS(PiggyBank, data.Get<std::optional<PiggyBankState>>(), Compose(state.currentLevel, ' ', state.coinsStored))
