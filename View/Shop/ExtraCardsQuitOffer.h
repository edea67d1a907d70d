#pragma once

#include "Records/Rewards/Reward.h"
#include "View/Level/Popup/QuitLevelOffer.h"

struct StoreTransaction;

// Cards for money, and the level goes on.
class ExtraCardsQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards);

    Ref<LevelViewController> _level;
};
