#pragma once

#include "View/Rewards/CollectingEffectController.h"
#include "View/Rewards/RewardRenderer.h"

// The counters of a screen, the heart that shows the lives, and the Play button. Gifts fly there when the player collects them. The gifts
// are already in the wallet, so the counters leave them out until they arrive. References that a screen doesn't need are empty.
class RewardHeader : public Component {
public:
    Ref<CollectingEffectController> coinEffectController, starEffectController, skipItEffectController;
    TemplateRef coinsAmountFlyout;
    Ref<SceneObject> refillPopHolder;  // where lives appear, before they fly to the heart
    Ref<AtlasImage> lifeSprite;
    Ref<SceneObject> playButton, playButtonTarget;  // the button that pulses, and the place on it where gifts land

    // For popups that show gifts which the player already has. Between HoldBack() and GiveBack(), the counters don't include these gifts.
    void HoldBack(const Rewards& rewards) { Reserve(rewards, 1); }
    void GiveBack(const Rewards& rewards) { Reserve(rewards, -1); }

    // Lets each gift fly to the counter or button for its kind. Gifts that have none, for example chests and badges, stay where they are.
    void Collect(const std::vector<Ref<RewardRenderer>>& rewards, bool flyToPlayButton);

    bool IsReceiving() const;  // true while something is still flying here

    void ReserveCoins(int32_t amount) { coinEffectController->itemDisplayer->Reserve(amount); }
    void ReserveSkipIt(int32_t amount) { skipItEffectController->itemDisplayer->Reserve(amount); }
    void PopCoins(int32_t amount);
    void PopStars(int32_t amount) { Pop(*starEffectController, amount); }
    void PopSkipIt(int32_t amount) { Pop(*skipItEffectController, amount); }
    virtual void AddUnlimitedLives() { StartRoutine(FlyingFlow("UI/Reward/Renderer/LifeUnlimitedReward")); }
    void JumpToPlayButton(Ref<RewardRenderer> reward, float delay) { JumpTo(reward, playButton, playButtonTarget, delay); }

protected:
    // Shows the template `lives`, waits, and lets it fly to the heart.
    Routine FlyingFlow(std::string lives);
    // Lets the gift fly into the middle of `target`. Then `button` pulses.
    void JumpTo(Ref<RewardRenderer> reward, Ref<SceneObject> button, Ref<SceneObject> target, float delay);
    virtual void OnLivesArrived() { lifeSprite->SetSprite("header_heart_unlimited"); }

private:
    void Reserve(const Rewards& rewards, int sign);
    static void Pop(CollectingEffectController& effect, int32_t amount);
};
