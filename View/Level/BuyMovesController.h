#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Common/TapRhythm.h"
#include "View/Level/LevelPart.h"

// Offers more cards where the stock has been, as long as they can help: for a pack that the player owns, or for coins. Beside
// it a flag ends the level.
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
    // The deck lay here a moment ago: who still taps on and on means it, and neither buys nor plays a video.
    bool TakesTaps() const { return _isShown && TapRhythm::HasRested(deck->WorldRect()); }
    bool AcceptTap(SceneObject& price) const { return TapRhythm::Accepts(price, deck->WorldRect()); }

private:
    bool HasToStop() const;  // something is left on the table, but the deck is empty, or no card would help any more
    bool IsPaid() const;  // the player owns no pack
    void UpdateAmountHolder();
    void Slide(bool isIn);
    void ShowFlag(bool isIn, float duration);

    Ref<LevelViewController> _levelViewController;
    Vector3 _place;
    bool _isShown = false;
    RunningRoutine _waving;
};
