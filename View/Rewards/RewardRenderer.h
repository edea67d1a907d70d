#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Button.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"
#include "View/User/UserBadgeVfx.h"

// A cell that shows a reward: in a popup, a bubble, an offer or on a track. `Make` takes the right one for its kind, as the
// table in Records/Rewards/RewardKind.cpp has it. Cells are drawn for 200 x 200 and follow whatever size they are given.
class RewardRenderer : public Component {
public:
    Ref<SceneObject> sizeHolder;
    Ref<AtlasImage> picture;
    ::Reward Reward;
    bool ShowSingleUnit = true;  // the amount also when it is 1

    // Empty, with a line in the log, for kinds that are never shown as a gift.
    static Ref<RewardRenderer> Make(const ::Reward& reward, Ref<SceneObject> holder);
    // One for each reward, and for each part of a pack of power-ups. Kinds without a cell are left out.
    static std::vector<Ref<RewardRenderer>> MakeAll(const Rewards& rewards, Ref<SceneObject> holder);

    void SetReward(const ::Reward& reward);
    void Refresh() { OnRewardSet(); }  // after the reward's values changed

    // Hidden, then shown as something just won. The routine ends when the next one may follow.
    virtual void PrepareForAnimation() {}
    virtual Routine StartAnimation();
    // Rises in place and fades. The cell itself stays.
    virtual void FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay);
    virtual void Interactable(bool value) {}

protected:
    virtual void OnRewardSet();
    void PopIn(bool hurries);

private:
    void OnStarted() override { Rescale(); }
    void OnRectChanged() override { Rescale(); }
    void Rescale();
};

// Coins in a pile that grows with the amount. They count up.
class CoinReward : public RewardRenderer {
public:
    Ref<Label> amountLabel;
    bool AnimateAlpha = true;  // the pile fades in, too

    void PrepareForAnimation() override;
    Routine StartAnimation() override;

protected:
    void OnRewardSet() override;
};

// Coins in an offer: a purse, a jar, a chest, with a glint. Once won they count up as coins do.
class ShopBundleCoinReward : public CoinReward {
public:
    void PrepareForAnimation() override;

private:
    void OnRewardSet() override;
    Ref<SceneObject> _vfx;
};

// Something that is counted.
class XAmountReward : public RewardRenderer {
public:
    Ref<Label> amountLabel;

    void HideAmount() { amountLabel->Object().SetActive(false); }
    void PrepareForAnimation() override { Object().SetLocalScale(0); }
    Routine StartAnimation() override;

protected:
    void OnRewardSet() override;
};

// Something that lasts for some time.
class RewardWithDuration : public RewardRenderer {
public:
    Ref<Label> timeLabel;
    Ref<Label> factorLabel;  // "x2", on the picture of the multiplier

    void PrepareForAnimation() override { Object().SetLocalScale(0); }
    Routine StartAnimation() override;

private:
    void OnRewardSet() override;
};

// A patch. A tap lets the player wear it, or tells where it comes from.
class UserBadgeRewardRenderer : public RewardRenderer {
public:
    Ref<UserBadgeVfx> badgeVfx;
    Ref<Button> button;

    void Interactable(bool value) override;

private:
    void OnRewardSet() override;
    void OnClick();
};
