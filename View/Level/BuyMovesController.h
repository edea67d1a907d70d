#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Common/RapidTapFilter.h"
#include "View/Level/LevelPart.h"

// The button for extra cards. It takes the place of the empty stock, unless no further card would help. The player pays with an owned pack
// or with coins. Also shows the white flag beside it, which ends the level.
class BuyMovesController : public LevelPart {
public:
    Ref<Label> amountLabel, priceLabel;
    Ref<SceneObject> deck, button, amountHolder, priceHolder;
    Ref<ButtonAl> btnEndGame;
    Ref<CanvasGroup> myCanvasGroup, endGameHolderCanvas;
    Ref<BuyExtraCardsAmountController> extraCardsAmountController;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();
    bool ShouldShow() const;
    // The stock was here a moment ago, and the player may still be tapping to draw. So both buttons here, for cards and for a video, only
    // accept a tap after a pause.
    bool TakesTaps() const { return _isShown && RapidTapFilter::HasRested(deck->WorldRect()); }
    bool AcceptTap(SceneObject& price) const { return RapidTapFilter::Accepts(price, deck->WorldRect()); }

private:
    bool HasToStop() const;  // something is left on the table, but the stock is empty or no further card would help
    bool IsPaid() const;  // it costs coins, because the player owns no pack
    void UpdateAmountHolder();
    void Slide(bool isIn);
    void ShowFlag(bool isIn, float duration);

    Ref<LevelViewController> _levelViewController;
    Vector3 _place;
    bool _isShown = false;
    RunningRoutine _waving;
};
