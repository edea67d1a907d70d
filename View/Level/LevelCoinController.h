#pragma once

#include "View/Level/LevelPart.h"
#include "View/Rewards/CollectingEffectController.h"

class PlayRegularCardAction;
class StreakAction;

// The purse above the table: what the player owns, and what this level has earned. Coins fly into it as streaks and cards
// pay them; in a bonus level they are its goal and fly there.
class LevelCoinController : public LevelPart {
public:
    Ref<ItemDisplayer> coinsDisplay;
    Ref<CollectingEffectController> collectingEffectController;
    TemplateRef bonusComponent;  // "+40"
    Ref<SceneObject> flyoutHolder;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnCoinClicked();

    // What the move has paid sets out from there, unless it was taken back.
    void Collect(StreakAction& streak, Vector3 position);
    void CollectBonusPlayCard(PlayRegularCardAction& play, Vector3 position);

private:
    static int32_t CoinsOf(BaseUserAction& move);
    void Release(BaseUserAction& move);

    Ref<LevelViewController> _levelViewController;
    List<BaseUserAction*> _paying;  // their coins count, but have not set out
    int64_t _earned = 0;
};
