#pragma once

#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Common/VideoAdImageController.h"
#include "View/Level/LevelPart.h"

// Once a level, some cards for a video, beside those that are sold.
class BuyMovesAdController : public LevelPart {
public:
    Ref<VideoAdImageController> videoAdImageController;
    Ref<BuyExtraCardsAmountController> extraCardsAmountController;
    bool TriggeredVideoAd = false;  // it has had them

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();

private:
    bool ShouldShow() const;
    static Routine PlayVideo(Ref<BuyMovesAdController> button, Ref<LevelViewController> level);

    Ref<LevelViewController> _levelViewController;
};
