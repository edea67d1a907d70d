#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Button.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"
#include "View/User/UserBadgeVfx.h"

// A cell that shows a reward, for example in a popup, a tooltip or an offer. Make() creates the right class for each kind of reward; the
// table in Records/Rewards/RewardKind.cpp says which. Cells are laid out for 200 x 200 and scale to the size that they are given.
class RewardRenderer : public Component {
public:
    Ref<SceneObject> sizeHolder;
    Ref<AtlasImage> picture;
    ::Reward Reward;
    bool ShowSingleUnit = true;  // shows the amount even if it is 1

    // Returns an empty Ref, and logs an error, for kinds that are never shown as a gift.
    static Ref<RewardRenderer> Make(const ::Reward& reward, Ref<SceneObject> holder);
    // Creates a cell for each reward. A pack of power-ups gets a cell for each power-up instead. Leaves out kinds that have no cell.
    static std::vector<Ref<RewardRenderer>> MakeAll(const Rewards& rewards, Ref<SceneObject> holder);

    void SetReward(const ::Reward& reward);
    void Refresh() { OnRewardSet(); }  // call it after changing the values of Reward

    // PrepareForAnimation() hides the cell, StartAnimation() shows it as a new gift. The routine ends when the next cell may follow.
    virtual void PrepareForAnimation() {}
    virtual Routine StartAnimation();
    // Lets a copy of the cell rise and fade, as a child of `holder`. The cell itself stays.
    virtual void FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay);
    virtual void Interactable(bool value) {}

protected:
    virtual void OnRewardSet();
    void PopIn(bool canSpeedUp);  // canSpeedUp: a tap makes the animation faster

private:
    void OnStarted() override { Rescale(); }
    void OnRectChanged() override { Rescale(); }
    void Rescale();
};

// Shows coins as a pile, which is larger for larger amounts. StartAnimation() counts the amount up from 0.
class CoinReward : public RewardRenderer {
public:
    Ref<Label> amountLabel;
    bool AnimateAlpha = true;  // if true, StartAnimation() also fades in the pile

    void PrepareForAnimation() override;
    Routine StartAnimation() override;

protected:
    void OnRewardSet() override;
};

// Shows coins in an offer as a purse, a jar or a chest that glints. As a new gift, they look like a CoinReward and count up.
class ShopBundleCoinReward : public CoinReward {
public:
    void PrepareForAnimation() override;

private:
    void OnRewardSet() override;
    Ref<SceneObject> _vfx;
};

// Shows a reward with its amount, such as "x3".
class XAmountReward : public RewardRenderer {
public:
    Ref<Label> amountLabel;

    void HideAmount() { amountLabel->Object().SetActive(false); }
    void PrepareForAnimation() override { Object().SetLocalScale(0); }
    Routine StartAnimation() override;

protected:
    void OnRewardSet() override;
};

// A reward that lasts for some time.
class RewardWithDuration : public RewardRenderer {
public:
    Ref<Label> timeLabel;
    Ref<Label> factorLabel;  // "x2", on the picture of the multiplier

    void PrepareForAnimation() override { Object().SetLocalScale(0); }
    Routine StartAnimation() override;

private:
    void OnRewardSet() override;
};

// A badge for the player's profile. A tap lets the player wear it, or tells how to get it.
class UserBadgeRewardRenderer : public RewardRenderer {
public:
    Ref<UserBadgeVfx> badgeVfx;
    Ref<Button> button;

    void Interactable(bool value) override;

private:
    void OnRewardSet() override;
    void OnClick();
};
