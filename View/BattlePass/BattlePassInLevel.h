#pragma once

#include "Records/Rewards/Reward.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Popup/QuitLevelOffer.h"

// Handles a Season Pass that is bought during a level, whichever popup sells it: shows all gifts that the player gets at once, adds the
// extra cards, and continues the level.
class BattlePassInLevel : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;

private:
    void OnBoughtPass(const Rewards& rewards);
    Routine ContinueLevel(Rewards rewards);

    Ref<LevelViewController> _level;
};

class BattlePassQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;
};
