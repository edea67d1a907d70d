#pragma once

#include "Records/Rewards/Reward.h"
#include "View/Level/Popup/QuitLevelOffer.h"

struct StoreTransaction;

// An offer for players who give up a level: extra cards for real money, with which the level goes on.
class ExtraCardsQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnPaymentSuccess(const StoreTransaction& transaction, const Rewards& rewards);

    Ref<LevelViewController> _level;
};
