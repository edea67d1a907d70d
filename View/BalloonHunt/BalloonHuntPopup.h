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

    void CheckIfClaimed();  // a popped one can't be seen
    void ShakeLock();
    void Burst();
    void UpdatePopState(bool isLocked, bool isAnimated);

private:
    void OnClick() { OnClickEvent.Raise(); }
};

// A gift of the board.
class BalloonHuntPrizeRenderer : public Component {
public:
    Ref<SceneObject> rewardHolder, imgClaimed;
    Ref<CanvasGroup> canvasGroup;

    void SetReward(const BalloonReward& reward);
    void UpdateImgClaimed(bool isAnimated);

private:
    int32_t _id = 0;
};

// The gifts above, the balloons in the middle, and below the price of the next pop.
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
    void UpdateLocks(bool isAnimated);

    Routine Open();
    Routine RaiseBoard();  // prizes pop in, balloons come up
    void HideBoard();
    void OnBalloonClickEvent(Ref<BalloonRenderer> balloon);
    Routine Pop(Ref<BalloonRenderer> balloon);
    Routine ShowNewBoard();
    void OnBuyPop();
    Routine Unlock();

    std::vector<Ref<BalloonHuntPrizeRenderer>> _prizes;
    UnseenGifts _found;  // since it was opened: they are seen together
    RunningRoutine _busy;
};

class BalloonHuntBtnController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { BalloonHuntPopup::Show(); }

    const bool _wasOver = BalloonHuntModel::Instance().IsFinished();  // when home was loaded; what ends later says so here
};
