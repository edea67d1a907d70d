#include "View/Rewards/RewardViewUtility.h"

#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Log.h"
#include "View/Rewards/RewardFlyingGrid.h"
#include "View/Rewards/RewardRenderer.h"

#include <algorithm>

// Returns the template of the cell that shows this kind of reward. Returns null if it has none.
const char* RewardViewUtility::GetRenderer(RewardType type) {
    switch (RewardKind::Of(type).cell) {
    case RewardCell::Coins: return "UI/HomeScreen/Rewards/CoinRewardRenderer";
    case RewardCell::CoinsPack: return "UI/HomeScreen/Rewards/ShopBaseOfferCoinBundleRenderer";
    case RewardCell::Amount: return "UI/HomeScreen/Rewards/AmountRewardRenderer";
    case RewardCell::Time: return "UI/HomeScreen/Rewards/TimedRewardRenderer";
    case RewardCell::Chest: return "UI/HomeScreen/Rewards/SmallChestRewardRenderer";
    case RewardCell::Badge: return "UI/HomeScreen/Rewards/UserBadgeRewardRenderer";
    case RewardCell::Pieces: return "UI/HomeScreen/Rewards/CollectionPuzzleRewardRenderer";
    case RewardCell::Picture: return "UI/HomeScreen/Rewards/PictureRewardRenderer";
    case RewardCell::None: break;
    }
    LogError(Compose("Missing template for rewardType = ", NameOf(type)));
    return nullptr;
}

bool RewardViewUtility::ShouldUnpack(const Reward& reward) {
    return reward.RewardType == RewardType::PowerUpTimedBundle || reward.RewardType == RewardType::PowerUpPack;
}

bool RewardViewUtility::ForceRewardsPopup(const Rewards& rewards) {
    return std::any_of(rewards.begin(), rewards.end(), [](const Reward& reward) {
        return reward.RewardType == RewardType::CollectionPiece || reward.RewardType == RewardType::CollectionNewPiece;
    });
}

// Lets a copy of the reward rise and fade. The original stays where it is.
void RewardViewUtility::ShowFlyingReward(RewardRenderer& original, Ref<SceneObject> holder, float alphaDelay, float moveDelay) {
    auto copy = RewardRenderer::Make(original.Reward, original.Object());
    if (!copy)
        return;

    copy->ShowSingleUnit = original.ShowSingleUnit;
    copy->Refresh();
    copy->Object().SetSize(original.Object().Size());
    copy->Object().SetPosition(original.Object().Position());
    copy->Object().SetParent(holder);  // only now, because this keeps its size on the screen, even if the holder has another scale
    Fly(copy->Object(), alphaDelay, moveDelay);
}

void RewardViewUtility::Fly(Ref<SceneObject> reward, float alphaDelay, float moveDelay) {
    constexpr Vector3 Up{0, 150, 0};
    AudioManager::Instance().PlaySfx("claim_reward");
    TweenExtensions::DoFullAlpha(reward, 0, 0.5f, -1, Ease::Linear, alphaDelay);
    Tween::Move(reward, reward->Position() + Up, 1).Delay(moveDelay).OnComplete({*reward, [reward] { reward->Destroy(); }});
}

// Lets the rewards rise and fade in a grid over the middle of `owner`.
void RewardViewUtility::FlyMultipleRewards(const Rewards& rewards, Ref<SceneObject> holder, const SceneObject& owner, float cellWidth) {
    auto grid = SceneObject::FromTemplate("UI/HomeScreen/Rewards/RewardFlyingGrid", holder)->Get<RewardFlyingGrid>();
    grid->Object().SetPosition(owner.Position());
    grid->Initialize(rewards, cellWidth);
}
