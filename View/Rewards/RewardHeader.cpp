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

void RewardHeader::Reserve(const Rewards& rewards, int sign) {
    for (auto& reward : rewards) {
        auto flight = RewardKind::Of(reward.RewardType).flight;
        if (flight == RewardFlight::Coins && coinEffectController)
            ReserveCoins(sign * reward.Amount);
        else if (flight == RewardFlight::SkipIts && skipItEffectController)
            ReserveSkipIt(sign * reward.Amount);
    }
}

void RewardHeader::Collect(const std::vector<Ref<RewardRenderer>>& rewards, bool flyToPlayButton) {
    for (auto& cell : rewards) {
        if (!cell)
            continue;
        int32_t amount = cell->Reward.Amount;
        auto flight = RewardKind::Of(cell->Reward.RewardType).flight;
        if (flight == RewardFlight::Coins && coinEffectController) {
            ReserveCoins(amount);
            PopCoins(amount);
        } else if (flight == RewardFlight::SkipIts && skipItEffectController) {
            ReserveSkipIt(amount);
            PopSkipIt(amount);
        } else if (flight == RewardFlight::Lives && lifeSprite) {
            AddUnlimitedLives();
        } else if (flight == RewardFlight::PlayButton && flyToPlayButton && playButtonTarget) {
            JumpToPlayButton(cell, Between(0.1f, 0.2f));
        }
    }
}

bool RewardHeader::IsReceiving() const { return coinEffectController->popHolder->ChildCount() + refillPopHolder->ChildCount() > 0; }

void RewardHeader::Pop(CollectingEffectController& effect, int32_t amount) {
    AudioManager::Instance().PlaySfx("header_pop");
    effect.CollectItem(amount);
}

void RewardHeader::PopCoins(int32_t amount) {
    Pop(*coinEffectController, amount);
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
