#include "Model/Rewards/RewardCredit.h"

static CreditReward& Entry(RewardFamily family) {
    static CreditReward credits[static_cast<size_t>(RewardFamily::Chest) + 1] = {};
    return credits[static_cast<size_t>(family)];
}

bool EnterCredit(RewardFamily family, CreditReward credit) {
    Entry(family) = credit;
    return true;
}

CreditReward FindCredit(RewardFamily family) { return Entry(family); }
