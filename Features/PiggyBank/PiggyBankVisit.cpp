#include "Features/PiggyBank/PiggyBankState.h"
#include "Players/Progress.h"
#include "Utility/Log.h"

// It fills with won levels, and is sold in the store.
PROGRESS(PiggyBank, data.Get<std::optional<PiggyBankState>>(), Compose(state.currentLevel, ' ', state.coinsStored))
