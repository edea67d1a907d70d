#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"
#include "View/Rewards/RewardRenderer.h"

// A row for a step of the Season Pass: a gift for everyone, and one for players who own the pass.
class BattlePassMilestoneRenderer : public SpoolRenderer {
public:
    Ref<Label> lvlLabel;
    Ref<AtlasImage> positionImage, progressSlider;
    Ref<SceneObject> freeReward, premiumReward;  // the objects that can be tapped
    Ref<SceneObject> freeRewardHolder, premiumRewardHolder;
    Ref<SceneObject> btnClaimFreeReward, btnClaimPremiumReward;
    Ref<SceneObject> premiumLockIcon, freeRewardIconCheck, premiumRewardIconCheck;
    Ref<AtlasImage> bottomSeparator;
    Vector2 placeAboveButton{0, 52};  // position of a gift while its claim button is shown
    float scaleAboveButton = 0.68f;
    float buttonScale = 0.78f;

    int Position() const { return Index - 1; }  // row 0 is the start, before the first step

    Tween AnimateProgressBar(float value);
    Tween AnimateSeparator(float value);
    void ShowClaimButtonsWithAnimation();
    void StartLockAnimation();
    void FlyReward(bool isFree, Ref<SceneObject> holder);

private:
    void OnDataChanged() override;
    void ShowReward(const Reward& reward, SceneObject& holder, Ref<RewardRenderer>& renderer) const;
    void ShowButton(SceneObject& button, SceneObject& holder, bool isShown) const;
    void PopInButton(SceneObject& button, SceneObject& holder) const;
    void PopInCheckMark(SceneObject& check) const;

    void OnFreeRewardClicked();
    void OnPremiumRewardClicked();
    void OnClaimFreeRewardClicked();
    void OnClaimPremiumRewardClicked();
    // Shows the contents of a chest; returns false for other gifts.
    bool ShowChestContents(const Ref<RewardRenderer>& reward, const SceneObject& target) const;

    Ref<RewardRenderer> _freeRewardRenderer, _premiumRewardRenderer;
};

class BattlePassMilestoneList : public VerticalSpoolWithMultipleRenderers {
public:
    TemplateRef battlePassMilestoneRenderer, headerMilestoneController;

    void ShowMilestones();
    Ref<BattlePassMilestoneRenderer> FindRow(int milestone) const;  // empty while the row is scrolled out of view

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};
