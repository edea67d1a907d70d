#pragma once

#include "Records/Rewards/Reward.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Popup/QuitLevelOffer.h"

// What a pass brings that was bought in a level, wherever there it was offered: all its gifts so far, then cards, and the level
// goes on.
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
