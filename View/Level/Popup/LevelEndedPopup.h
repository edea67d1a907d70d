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

// Closes a level: its star falls into place, Mom's Gift grows, and one button leads home. All rewards have been credited before.
class LevelEndedPopup : public Popup {
public:
    Ref<Label> titleParam;
    Ref<LevelPopupSkinController> popupSkinController;
    Ref<RectMask> wonLabelMask;
    Ref<SceneObject> wonHolder, imgStar, startVfx, earnedHolder, endGameDescriptionHolder, journeyWonHolder, momsGiftHolder;
    Ref<AtlasImage> currencyWonImage, momsGiftBelt;
    Ref<CanvasGroup> btnCanvasGroup;
    Ref<MomsGiftStartLevelController> momsGiftStartLevelController;
    Ref<ButtonAl> btnContinue;
    Ref<ExtraCoinVideoAdController> extraCoinVideoAdController;

    static Ref<LevelEndedPopup> Show(LevelViewController& levelViewController, bool won);

private:
    void ShowInternal(const LevelConfig& level, bool won);
    void CelebrateJourney();
    void ShowLeague(int round);
    void PrepareReveal();
    Routine Reveal();
    void AnimateMomsGift(const LevelConfig& level, bool won);
    void OnClick();
    void OnExtraCoinsAdClicked();
    Routine WatchForPoints();

    RunningRoutine _watching;
};
