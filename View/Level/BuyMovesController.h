#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Level/LevelPart.h"
#include "View/Level/TapRhythm.h"

// Offers more cards where the stock has been, as long as they can help: for a pack that the player owns, or for coins. Beside
// it a flag ends the level.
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
    // The deck lay here a moment ago: taps that were still meant for it neither buy nor play a video.
    bool TakesTaps() const;
    bool AcceptTap();  // asked once for each: who taps on and on still means the deck

private:
    bool HasToStop() const;  // something is left on the table, but the deck is empty, or no card would help any more
    bool IsPaid() const;  // the player owns no pack
    void UpdateAmountHolder();
    void Slide(bool isIn);
    void ShowFlag(bool isIn, float duration);

    Ref<LevelViewController> _levelViewController;
    Vector3 _place;
    bool _isShown = false;
    double _shownSince = 0;
    TapRhythm _taps;
    RunningRoutine _waving;
};
