#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "View/Common/ButtonAl.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/UnseenGifts.h"

class BalloonRenderer : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<AtlasImage> imgBalloon, imgLock;
    Event<> OnClickEvent{"balloon tapped"};
    int32_t Id = 0;

    void CheckIfClaimed();  // hides the balloon if it is popped
    void ShakeLock();
    void ShowBurstEffect();
    void UpdatePopState(bool isLocked, bool isAnimated);

private:
    void OnClick() { OnClickEvent.Raise(); }
};

// A gift that the player can win on the current board.
class BalloonHuntPrizeRenderer : public Component {
public:
    Ref<SceneObject> rewardHolder, imgClaimed;
    Ref<CanvasGroup> canvasGroup;

    void SetReward(const BalloonReward& reward);
    void UpdateImgClaimed(bool isAnimated);

private:
    int32_t _id = 0;
};

// The board of the Balloon Hunt: the gifts at the top, the balloons in the middle, and the price of the next pop at the bottom.
class BalloonHuntPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<SceneObject> headerGroup, rewardHolder, bottomHolder, timerHolder, balloonHolder, lblPopBalloons;
    TemplateRef balloonHuntPrizeRenderer;
    Ref<Label> lblPrice, lblWaiting, lblTime;
    Ref<ButtonAl> buyButton;
    std::vector<Ref<BalloonRenderer>> balloonRenderers;
    Ref<CanvasGroup> newPrizes;
    bool IntroAnimationDone = false;

    static Ref<BalloonHuntPopup> Show();

private:
    void OnStart() override;
    void OnClose() override;
    void ShowTime();
    void ShowPrizes();
    void ShowPrice();
    void UpdateBalloonLocks(bool isAnimated);

    Routine PlayOpeningAnimation();
    Routine AnimateBoard();
    void HideBoard();
    void OnBalloonClickEvent(Ref<BalloonRenderer> balloon);
    Routine Pop(Ref<BalloonRenderer> balloon);
    Routine ShowNewBoard();
    void OnBuyPop();
    Routine ShowBoughtPop();

    std::vector<Ref<BalloonHuntPrizeRenderer>> _prizes;
    UnseenGifts _wonGifts;  // the gifts won since the popup was opened; shown together when it closes
    RunningRoutine _animation;
};

class BalloonHuntBtnController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { BalloonHuntPopup::Show(); }

    // True if the event was already over when home was loaded. If the event ends later, the button stays and says that it is over.
    const bool _wasOver = BalloonHuntModel::Instance().IsFinished();
};
