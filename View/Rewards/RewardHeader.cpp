#include "View/Rewards/RewardHeader.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Records/Rewards/RewardKind.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Random/Random.h"
#include "View/Rewards/CoinsAmountFlyoutComponent.h"

COMPONENT(RewardHeader, Component, coinEffectController, starEffectController, skipItEffectController, coinsAmountFlyout, refillPopHolder,
          lifeSprite, playButton, playButtonTarget)

static float Between(float least, float most) { return least + (most - least) * static_cast<float>(FreeRandom().NextDouble()); }

HeldGifts RewardHeader::HoldBack(const Rewards& rewards) const {
    auto hold = [&](const Ref<CollectingEffectController>& effect, RewardFlight flight) {
        int64_t sum = 0;
        for (auto& reward : rewards)
            sum += RewardKind::Of(reward.RewardType).flight == flight ? reward.Amount : 0;
        return effect ? effect->itemDisplayer->HoldBack(sum) : HeldAmount();
    };
    return {.coins = hold(coinEffectController, RewardFlight::Coins),
            .stars = {},
            .skipIts = hold(skipItEffectController, RewardFlight::SkipIts)};
}

void RewardHeader::Collect(const std::vector<Ref<RewardRenderer>>& rewards, HeldGifts held, bool flyToPlayButton) {
    for (auto& cell : rewards) {
        if (!cell)
            continue;
        int32_t amount = cell->Reward.Amount;
        auto flight = RewardKind::Of(cell->Reward.RewardType).flight;
        if (flight == RewardFlight::Coins && coinEffectController) {
            PopCoins(held.coins.Take(amount));
        } else if (flight == RewardFlight::SkipIts && skipItEffectController) {
            PopSkipIt(held.skipIts.Take(amount));
        } else if (flight == RewardFlight::Lives && lifeSprite) {
            AddUnlimitedLives();
        } else if (flight == RewardFlight::PlayButton && flyToPlayButton && playButtonTarget) {
            JumpToPlayButton(cell, Between(0.1f, 0.2f));
        }
    }
}

bool RewardHeader::IsReceiving() const { return coinEffectController->popHolder->ChildCount() + refillPopHolder->ChildCount() > 0; }

void RewardHeader::Pop(CollectingEffectController& effect, HeldAmount held) {
    AudioManager::Instance().PlaySfx("header_pop");
    effect.CollectItem(std::move(held));
}

void RewardHeader::PopCoins(HeldAmount coins) {
    auto amount = static_cast<int32_t>(coins.Amount());
    Pop(*coinEffectController, std::move(coins));
    if (coinsAmountFlyout)
        SceneObject::FromTemplate(coinsAmountFlyout, coinEffectController->popHolder)->Get<CoinsAmountFlyoutComponent>()->SetAmount(amount);
}

void RewardHeader::JumpTo(Ref<RewardRenderer> reward, Ref<SceneObject> button, Ref<SceneObject> target, float delay) {
    Ref<SceneObject> flying = reward->Object();
    flying->SetParent(coinEffectController->popHolder);
    Tween::KillAll(*flying);  // the animation with which the gift appears may still run
    Tween::Jump(flying, target->Position(), Between(200, 300), 1, 0.6f).Delay(delay);
    auto arrive = [flying, button] {
        Tween::KillAll(*button);
        TweenExtensions::DOFullScale(button, Vector3::All(1.01f), 0.2f, 0.1f);
        AudioManager::Instance().PlaySfx("pop_coins");
        if (flying)
            flying->Destroy();
    };
    Tween::Scale(flying, flying->LocalScale() * 0.5f, 0.6f).Delay(delay).OnComplete({*this, arrive});
}

Routine RewardHeader::FlyingFlow(std::string lives) {
    AudioManager::Instance().PlaySfx("header_pop");
    auto flying = SceneObject::FromTemplate(lives, refillPopHolder);
    Finally gone([flying] {
        if (flying)
            flying->Destroy();
    });
    flying->SetLocalScale(0.5f);
    TweenExtensions::DOFullScale(flying, Vector3::All(1.15f), 0.2f, 0.1f);
    co_await Seconds(1.3);
    Tween::Scale(flying, 0.65f, 1);
    co_await Tween::Jump(flying, lifeSprite->Object().Position(), 100, 1, 1);
    AudioManager::Instance().PlaySfx("refill_lives");
    VibrationManager::Vibrate();
    OnLivesArrived();
    SceneObject::FromTemplate("Vfx/VfxRewardCelebrate", lifeSprite->Object());
}
