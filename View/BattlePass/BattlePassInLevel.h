#pragma once

#include "Records/Rewards/Reward.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Popup/QuitLevelOffer.h"

// Handles a Season Pass that was bought in a level, in whichever popup: shows all gifts that it brings at
// once, adds the extra cards, and the level goes on.
class BattlePassInLevel : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;

private:
    void OnBoughtPass(const Rewards& rewards);
    Routine PlayOn(Rewards rewards);

    Ref<LevelViewController> _level;
};

class BattlePassQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;
};
