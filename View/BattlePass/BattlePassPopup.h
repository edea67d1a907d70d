#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "View/BattlePass/BattlePassMilestoneList.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"

// Lists all steps of the Season Pass with their gifts. Adds the newest stamps, the points for won levels, in a long animation; meanwhile
// the player can already collect gifts or close the popup. Explains the popup with a few hints the first time.
class BattlePassPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> timeLabel, currentRewardIndex, progressLabel;
    Ref<Slider> progressValue;
    Ref<SceneObject> flyingHolder, btnActivate, activateHolder, progressHolder;
    Ref<BattlePassMilestoneList> milestonesList;

    // wonPoints: the stamps of the last level, which the popup still has to show.
    static Ref<BattlePassPopup> Show(int wonPoints);

private:
    bool HasContent() const override;
    void OnStart() override;
    void OnClose() override;

    Routine StartFlow();
    Routine TutorialFlow();
    Routine AnimateNewPoints();
    Routine CompleteStep();
    Routine AnimateProgress(int from, int to, int needed);

    void ShowProgress();
    void ShowTime();
    void ShowOffer();
    void OnBtnActivateClicked();
    void OnClaimed(int milestone, const Reward& reward, bool isFree);
    void OnBoughtPass(const Rewards& rewards);
    void ScrollToFirstGift();
};
