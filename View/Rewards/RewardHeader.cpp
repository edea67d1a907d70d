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

static float RandomBetween(float min, float max) { return min + (max - min) * static_cast<float>(FreeRandom().NextDouble()); }

// The player already owns these gifts, but they will fly to the counters later. Until then, the counters leave them out.
HeldGifts RewardHeader::HoldBack(const Rewards& rewards) const {
    auto holdBackAmount = [&](const Ref<CollectingEffectController>& effect, RewardFlight flight) {
        if (!effect)
            return HeldAmount();

        int64_t amount = 0;
        for (auto& reward : rewards)
            if (RewardKind::Of(reward.RewardType).flight == flight)
                amount += reward.Amount;
        return effect->itemDisplayer->HoldBack(amount);
    };
    return {.coins = holdBackAmount(coinEffectController, RewardFlight::Coins),
            .stars = {},  // no gift contains stars
            .skipIts = holdBackAmount(skipItEffectController, RewardFlight::SkipIts)};
}

// Lets each gift fly to the counter or button for its kind. The player already has the gifts, but the counters don't show the coins and
// skip-its in `held` yet. Each gift takes its part of them along; the counters show the rest when this function ends and `held` is
// destroyed.
void RewardHeader::Collect(const std::vector<Ref<RewardRenderer>>& rewards, HeldGifts held, bool flyToPlayButton) {
    for (auto& cell : rewards) {
        if (!cell)
            continue;

        int32_t amount = cell->Reward.Amount;
        auto flight = RewardKind::Of(cell->Reward.RewardType).flight;
        if (flight == RewardFlight::Coins && coinEffectController) {
            PopCoins(held.coins.SplitOff(amount));
        } else if (flight == RewardFlight::SkipIts && skipItEffectController) {
            PopSkipIt(held.skipIts.SplitOff(amount));
        } else if (flight == RewardFlight::Lives && lifeSprite) {
            AddUnlimitedLives();  // only the animation: the player already has the lives
        } else if (flight == RewardFlight::PlayButton && flyToPlayButton && playButtonTarget) {
            JumpToPlayButton(cell, RandomBetween(0.1f, 0.2f));
        }
    }
}

bool RewardHeader::IsReceiving() const { return coinEffectController->popHolder->ChildCount() + refillPopHolder->ChildCount() > 0; }

// Lets coins, stars or skip-its fly to their counter.
void RewardHeader::Pop(CollectingEffectController& effect, HeldAmount held) {
    AudioManager::Instance().PlaySfx("header_pop");
    effect.CollectItem(std::move(held));
}

// Lets coins fly to their counter, with a text such as "+40".
void RewardHeader::PopCoins(HeldAmount coins) {
    auto amount = static_cast<int32_t>(coins.Amount());
    Pop(*coinEffectController, std::move(coins));
    if (coinsAmountFlyout)
        SceneObject::FromTemplate(coinsAmountFlyout, coinEffectController->popHolder)->Get<CoinsAmountFlyoutComponent>()->SetAmount(amount);
}

// Lets a gift jump into the middle of `target`, while it shrinks. Then `button` pulses.
void RewardHeader::JumpTo(Ref<RewardRenderer> reward, Ref<SceneObject> button, Ref<SceneObject> target, float delay) {
    Ref<SceneObject> gift = reward->Object();
    gift->SetParent(coinEffectController->popHolder);
    Tween::KillAll(*gift);  // the animation with which the gift appears may still run
    Tween::Jump(gift, target->Position(), RandomBetween(200, 300), 1, 0.6f).Delay(delay);

    auto onArrived = [gift, button] {
        Tween::KillAll(*button);
        TweenExtensions::DOFullScale(button, Vector3::All(1.01f), 0.2f, 0.1f);
        AudioManager::Instance().PlaySfx("pop_coins");
        if (gift)
            gift->Destroy();
    };
    Tween::Scale(gift, gift->LocalScale() * 0.5f, 0.6f).Delay(delay).OnComplete({*this, onArrived});
}

// Shows the lives that the player has got, waits a moment, and lets them fly to the heart in the header.
Routine RewardHeader::FlyingFlow(std::string livesTemplate) {
    AudioManager::Instance().PlaySfx("header_pop");
    auto lives = SceneObject::FromTemplate(livesTemplate, refillPopHolder);
    Finally destroyLives([lives] {
        if (lives)
            lives->Destroy();
    });

    lives->SetLocalScale(0.5f);
    TweenExtensions::DOFullScale(lives, Vector3::All(1.15f), 0.2f, 0.1f);
    co_await Seconds(1.3);
    Tween::Scale(lives, 0.65f, 1);
    co_await Tween::Jump(lives, lifeSprite->Object().Position(), 100, 1, 1);

    AudioManager::Instance().PlaySfx("refill_lives");
    VibrationManager::Vibrate();
    OnLivesArrived();
    SceneObject::FromTemplate("Vfx/VfxRewardCelebrate", lifeSprite->Object());
}
