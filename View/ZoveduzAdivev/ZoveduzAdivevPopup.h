#pragma once

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "Features/ZoveduzAdivev/ZoveduzAdivevState.h"
#include "View/Common/ButtonAl.h"
#include "View/LiveEvents/EventIcon.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/UnseenGifts.h"

// A goal of the event Redeze's Dreams: a number of levels won in a row.
class ZoveduzAdivevGoalRenderer : public Component {
public:
    Ref<SceneObject> claimButtonTransform;
    Ref<AtlasImage> diamondFillImage;
    Ref<Label> goalLabel;
    Event<> OnClickEvent{"goal of the dreams tapped"};

    void Initialize(int32_t goal, bool isReached, bool isClaimed);
    void PlayReachedAnimation();
    void PlayClaimAnimation();

private:
    void OnClick();
    bool _isReached = false, _isClaimed = false;
};

// The gifts for a goal, drawn as a house in the clouds.
class ZoveduzAdivevRewardRenderer : public Component {
public:
    Ref<AtlasImage> cloudImage, checkIconImage;
    float claimedCloudAlpha = 0.55f;

    void Initialize(const ZoveduzAdivevStreakStage& stage, int index, bool isClaimed);
    void ShowRewardTooltip();
    Routine PlayClaimAnimation();

private:
    void OnClick() { ShowRewardTooltip(); }
    ZoveduzAdivevStreakStage _stage;
};

// Shows the event Redeze's Dreams, which gives gifts for levels won in a row. With each win, a ribbon grows upwards, past the houses that
// contain the gifts.
class ZoveduzAdivevPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> lblTime, lblFirstCurrentStreak, lblSecondCurrentStreak;
    Ref<SceneObject> currentStreakGroup, track, progressBar;  // progressBar is the golden part of the ribbon
    Ref<ScrollRect> scrollRect;
    TemplateRef stageTemplate;
    Ref<SceneObject> clouds, town, trees, house;  // move down at different speeds while the player scrolls up

    static Ref<ZoveduzAdivevPopup> Show();

private:
    void OnStart() override;
    void OnClose() override { _unseen.Show("ZoveduzAdivev/popup_title"); }
    void ShowTime();
    void BuildStages(int32_t shownStreak);
    float BarValue(int32_t streak) const;
    void SetRibbonValue(float value);
    void ShowStreak(int32_t streak);
    Routine AnimateStreakChange(ZoveduzAdivevPopupShownState shown);
    Routine ShowTooltip(double delay);
    void OnScrolled();
    Routine Claim(size_t index);
    void OnInfoClicked();

    std::vector<Ref<ZoveduzAdivevGoalRenderer>> _goals;
    std::vector<Ref<ZoveduzAdivevRewardRenderer>> _rewards;
    RunningRoutine _claiming;
    UnseenGifts _unseen;
    float _value = 0;
};

// Invites the player to the event Redeze's Dreams, and reminds players who haven't looked at it for days.
class JoinZoveduzAdivevPopup : public Popup {
public:
    Ref<Label> lblTime;

    static Ref<JoinZoveduzAdivevPopup> Show();

private:
    void OnStart() override;
    void OnClose() override;
    void OnPlayClicked();
    bool _playClicked = false;
};

class ZoveduzAdivevBtnController : public EventIcon {
public:
    Ref<SceneObject> smallerCloud, largerCloud;

    void FlyCloud() { FlyPoints(1, ""); }

private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override;
    void OnClick() override;
};
