#include "Features/PiggyBank/PiggyBankState.h"
#include "Players/Progress.h"
#include "Utility/Log.h"

// It has no VISIT, because it is filled by won levels and sold in the store.
PROGRESS(PiggyBank, data.Get<std::optional<PiggyBankState>>(), Compose(state.currentLevel, ' ', state.coinsStored))
