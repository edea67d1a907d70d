#pragma once

#include "Engine/Images/RectMask.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Common/ButtonAl.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"
#include "View/Popup/StartLevelPopup/MomsGiftStartLevelController.h"
#include "View/VideoAds/ExtraCoinVideoAdController.h"

class LevelViewController;
struct LevelConfig;

// The popup after a level. It shows the star that the player has won and the progress of Mom's Gift, and leads home. All rewards of the
// level were credited before it opens.
class LevelEndedPopup : public Popup {
public:
    Ref<Label> titleParam;
    Ref<LevelPopupSkinController> popupSkinController;
    Ref<RectMask> wonLabelMask;
    Ref<SceneObject> wonHolder, imgStar, startVfx, earnedHolder, endGameDescriptionHolder, journeyWonHolder, momsGiftHolder;
    Ref<AtlasImage> currencyWonImage, momsGiftBelt;
    Ref<SceneObject> bonusCoinsHolder;
    Ref<Label> bonusCoinsLabel;
    Ref<CanvasGroup> btnCanvasGroup;
    Ref<MomsGiftStartLevelController> momsGiftStartLevelController;
    Ref<ButtonAl> btnContinue;
    Ref<ExtraCoinVideoAdController> extraCoinVideoAdController;

    static Ref<LevelEndedPopup> Show(LevelViewController& levelViewController, bool won);

private:
    void ShowInternal(const LevelConfig& level, bool won, int64_t collectedCoins);
    void CelebrateJourney();
    void ShowLeague(int round);
    void CountUpBonusCoins(int64_t collectedCoins);
    void PrepareReveal();
    Routine Reveal();
    void AnimateMomsGift(const LevelConfig& level, bool won);
    void OnClick();
    void OnExtraCoinsAdClicked();
    Routine WatchVideoForPoints();

    RunningRoutine _watching;
};
