#include "View/Rewards/RewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/SpeedUp.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/User/UserModel.h"
#include "Records/Rewards/RewardKind.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/User/BadgeRewardExplanationPopup.h"
#include "View/User/EquipUserBadgePopup.h"

COMPONENT(RewardRenderer, Component, sizeHolder, picture, ShowSingleUnit)
COMPONENT(CoinReward, RewardRenderer, amountLabel, AnimateAlpha)
COMPONENT(ShopBundleCoinReward, CoinReward)
COMPONENT(XAmountReward, RewardRenderer, amountLabel)
COMPONENT(RewardWithDuration, RewardRenderer, timeLabel, factorLabel)
COMPONENT(UserBadgeRewardRenderer, RewardRenderer, badgeVfx, button, OnClick)

// Creates the cell that shows this kind of reward. Returns an empty Ref if there is none.
Ref<RewardRenderer> RewardRenderer::Make(const ::Reward& reward, Ref<SceneObject> holder) {
    auto* path = RewardViewUtility::GetRenderer(reward.RewardType);
    if (!path)
        return {};

    auto cell = SceneObject::FromTemplate(path, holder)->Get<RewardRenderer>();
    cell->SetReward(reward);
    return cell;
}

// Creates a cell for each reward. A pack of power-ups gets a cell for each power-up instead.
std::vector<Ref<RewardRenderer>> RewardRenderer::MakeAll(const Rewards& rewards, Ref<SceneObject> holder) {
    std::vector<Ref<RewardRenderer>> cells;
    auto addCell = [&](const ::Reward& reward) {
        if (auto cell = Make(reward, holder))
            cells.push_back(cell);
    };

    for (auto& reward : rewards) {
        if (RewardViewUtility::ShouldUnpack(reward)) {
            for (auto& part : reward.Unpack())
                addCell(part);
        } else {
            addCell(reward);
        }
    }
    return cells;
}

void RewardRenderer::SetReward(const ::Reward& reward) {
    Reward = reward;
    OnRewardSet();
}

void RewardRenderer::OnRewardSet() {
    if (picture)
        picture->SetSprite(RewardKind::Of(Reward.RewardType).picture);
}

void RewardRenderer::Rescale() {
    constexpr float SizeInTemplate = 200;
    if (sizeHolder)
        sizeHolder->SetLocalScale({Object().Size().x / SizeInTemplate, Object().Size().y / SizeInTemplate, 1});
}

Routine RewardRenderer::StartAnimation() { co_return; }

void RewardRenderer::FlyReward(Ref<SceneObject> holder, float alphaDelay, float moveDelay) {
    RewardViewUtility::ShowFlyingReward(*this, holder, alphaDelay, moveDelay);
}

// The reward appears and grows a little for a moment.
void RewardRenderer::PopIn(bool canSpeedUp) {
    VibrationManager::Vibrate();
    AudioManager::Instance().PlaySfx("reward_show_default");
    auto growing = TweenExtensions::DOFullScale(Object(), Vector3::All(1.15f), 0.2f, 0.1f);
    if (canSpeedUp)
        WithSpeedUp(growing);
}

// ---- Coins

void CoinReward::OnRewardSet() {
    amountLabel->SetText(ShopUtil::GetCoinAmountLabel(Reward.Amount));
    picture->SetSprite(ShopUtil::GetShopCoinImage(Reward.Amount));
}

// Hides the coins until StartAnimation() shows them as a new gift.
void CoinReward::PrepareForAnimation() {
    if (AnimateAlpha)
        picture->Object().SetActive(false);
    amountLabel->SetText("");
}

// Shows coins as a new gift: counts the amount up from 0.
Routine CoinReward::StartAnimation() {
    picture->Object().SetActive(true);
    if (AnimateAlpha) {
        picture->SetAlpha(0);
        TweenExtensions::DOSafeFade(picture, 1, 0.2f);
    }
    VibrationManager::Vibrate();
    AudioManager::Instance().PlaySfx("reward_show_default");
    AudioManager::Instance().PlaySfx("count_coins");

    auto showAmount = [this](int coins) { amountLabel->SetText(ShopUtil::GetCoinAmountLabel(coins)); };
    co_await WithSpeedUp(TweenExtensions::AnimateProgress(*this, 0, Reward.Amount, 1, {*this, showAmount}));
    amountLabel->SetText(ShopUtil::GetCoinAmountLabel(Reward.Amount));
}

// Shows coins in an offer as a purse, a jar or a chest that glints.
void ShopBundleCoinReward::OnRewardSet() {
    CoinReward::OnRewardSet();
    picture->SetSprite(ShopUtil::GetShopBundleCoinImage(Reward.Amount));
    if (_vfx)
        _vfx->Destroy();
    _vfx = SceneObject::FromTemplate(ShopUtil::GetShopBundleVfx(Reward.Amount), picture->Object());
}

// The player has bought the coins. Shows them as a plain pile from now on.
void ShopBundleCoinReward::PrepareForAnimation() {
    CoinReward::PrepareForAnimation();
    picture->SetSprite(ShopUtil::GetShopCoinImage(Reward.Amount));
    _vfx->SetActive(false);
}

// ---- Other rewards

void XAmountReward::OnRewardSet() {
    RewardRenderer::OnRewardSet();
    amountLabel->SetText(Compose("x", Reward.Amount));
    amountLabel->Object().SetActive(ShowSingleUnit || Reward.Amount > 1);
}

Routine XAmountReward::StartAnimation() {
    PopIn(/*canSpeedUp=*/true);
    co_await WaitForSecondsWithSpeed(0.1);
}

// Shows how long the reward lasts, for example "1h 30m". If it multiplies other rewards, also shows the factor.
void RewardWithDuration::OnRewardSet() {
    RewardRenderer::OnRewardSet();

    int32_t hours = Reward.Duration / 60;
    int32_t minutes = Reward.Duration % 60;
    if (hours == 0)
        timeLabel->SetTerm("time_minutes_remaining");
    else
        timeLabel->SetTerm(minutes == 0 ? "time_hours_remaining" : "time_hours_minutes_remaining");
    timeLabel->SetParameter("hour", std::to_string(hours));
    timeLabel->SetParameter("min", std::to_string(minutes));

    bool isMultiplier = Reward.RewardType == RewardType::RewardsMultiplier || Reward.RewardType == RewardType::CardTreasuryMultiplier;
    factorLabel->Object().SetActive(isMultiplier);
    factorLabel->SetText(Compose("x", Reward.Amount));
}

Routine RewardWithDuration::StartAnimation() {
    PopIn(/*canSpeedUp=*/false);
    co_await Seconds(0.1);
}

// Shows a patch for the player's profile. The amount of a patch is its id.
void UserBadgeRewardRenderer::OnRewardSet() {
    picture->SetSprite(Compose(RewardKind::Of(Reward.RewardType).picture, Reward.Amount));
    badgeVfx->SetBadgeId(static_cast<int32_t>(Reward.Amount));
}

void UserBadgeRewardRenderer::Interactable(bool value) {
    button->SetEnabled(value);
    button->interactable = value;
}

// Lets the player wear the patch, or tells how to get it.
void UserBadgeRewardRenderer::OnClick() {
    if (UserModel::Instance().IsBadgeUnlocked(Reward.Amount))
        EquipUserBadgePopup::Show(Reward.Amount);
    else
        BadgeRewardExplanationPopup::Show(Reward.Amount);
}
