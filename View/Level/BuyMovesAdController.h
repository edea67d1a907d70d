#pragma once

#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Common/VideoAdImageController.h"
#include "View/Level/LevelPart.h"

// The button that gives extra cards for watching a video, once in a level. Stands beside the button that sells extra cards
// (BuyMovesController).
class BuyMovesAdController : public LevelPart {
public:
    Ref<VideoAdImageController> videoAdImageController;
    Ref<BuyExtraCardsAmountController> extraCardsAmountController;
    bool TriggeredVideoAd = false;  // the player has already got the cards for the video in this level

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();

private:
    bool ShouldShow() const;
    static Routine PlayVideo(Ref<BuyMovesAdController> button, Ref<LevelViewController> level);

    Ref<LevelViewController> _levelViewController;
};
