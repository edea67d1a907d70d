#pragma once

#include "View/Level/LevelPart.h"
#include "View/Rewards/CollectingEffectController.h"

#include <map>

class PlayRegularCardAction;
class StreakAction;

// The coin counter above the table: the player's coins, including those earned in this level. Coins from streaks and cards fly to it. In a
// bonus level, earning coins is the goal: they fly to the counter of the goal instead, and aren't included here.
class LevelCoinController : public LevelPart {
public:
    Ref<ItemDisplayer> coinsDisplay;
    Ref<CollectingEffectController> collectingEffectController;
    TemplateRef bonusComponent;  // shows the amount, for example "+40"
    Ref<SceneObject> flyoutHolder;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override { _pendingCoins.erase(&action); }
    void OnCoinClicked();

    // Lets the coins that the move has earned fly to the counter from this position. Does nothing if the move was undone.
    void Collect(StreakAction& streak, Vector3 position);
    void CollectBonusPlayCard(PlayRegularCardAction& play, Vector3 position);

private:
    static int32_t CoinsOf(BaseUserAction& move);

    Ref<LevelViewController> _levelViewController;
    std::map<BaseUserAction*, HeldAmount> _pendingCoins;  // the coins that moves have earned, until they fly to the counter
    int64_t _previousCoinsEarned = 0;
};
