#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Level/LevelPart.h"

// The button that adds extra cards to the stock, for a pack that the player owns or for coins. When the stock is empty, appears in its
// place, unless extra cards can't help. Also shows the white flag beside it, which ends the level.
class BuyMovesController : public LevelPart {
public:
    Ref<Label> amountLabel, priceLabel;
    Ref<SceneObject> button, amountHolder, priceHolder;
    Ref<ButtonAl> btnEndGame;
    Ref<CanvasGroup> myCanvasGroup, endGameHolderCanvas;
    Ref<BuyExtraCardsAmountController> extraCardsAmountController;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();
    bool ShouldShow() const;
    // Both buttons in the place of the stock, this one and the one for a video (BuyMovesAdController), only accept a tap after a pause in
    // which the player has tapped nothing in the level.
    bool AcceptsTaps() const;
    bool AcceptTap(SceneObject& price) const;  // if the tap came too soon, returns false and shakes `price`

private:
    bool IsStockUseless() const;
    bool CostsCoins() const;  // the extra cards cost coins, because the player owns no pack
    void UpdateAmountHolder();
    void Slide(bool isIn);
    void ShowEndGameButton(bool isIn, float duration);

    Ref<LevelViewController> _levelViewController;
    Vector3 _buttonPosition;
    bool _isShown = false;
    RunningRoutine _buttonAnimation;
};
