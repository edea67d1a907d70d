#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "View/BattlePass/BattlePassMilestoneList.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"

// The way through the season, with all its gifts. Stamps that were just won walk it step by step, while the player may already
// collect or close it. The first time it explains itself.
class BattlePassPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<Label> timeLabel, currentRewardIndex, progressLabel;
    Ref<Slider> progressValue;
    Ref<SceneObject> flyingHolder, btnActivate, activateHolder, progressHolder;
    Ref<BattlePassMilestoneList> milestonesList;

    // With the stamps that the last level brought, and that the player hasn't seen here yet.
    static Ref<BattlePassPopup> Show(int wonPoints);

private:
    bool HasContent() const override;
    void OnStart() override;
    void OnClose() override;

    Routine StartFlow();
    Routine TutorialFlow();
    Routine WalkOn();
    Routine PassStep();
    Routine AnimateProgress(int from, int to, int needed);

    void ShowProgress();
    void ShowTime();
    void ShowOffer();
    void OnBtnActivateClicked();
    void OnClaimed(int milestone, const Reward& reward, bool isFree);
    void OnBoughtPass(const Rewards& rewards);
    void ShowGiftsBehind();
};
