#pragma once

#include "View/Rewards/CollectingEffectController.h"
#include "View/Rewards/RewardRenderer.h"

// Gifts that the counters of a header leave out, see HeldAmount.
struct HeldGifts {
    HeldAmount coins, stars, skipIts;
};

// The counters of a screen, the heart that shows the lives, and the Play button. Gifts fly there when the player collects them. The gifts
// are already in the wallet, so the counters leave them out until they arrive. References that a screen doesn't need are empty.
class RewardHeader : public Component {
public:
    Ref<CollectingEffectController> coinEffectController, starEffectController, skipItEffectController;
    TemplateRef coinsAmountFlyout;
    Ref<SceneObject> refillPopHolder;  // where lives appear, before they fly to the heart
    Ref<AtlasImage> lifeSprite;
    Ref<SceneObject> playButton, playButtonTarget;  // the button that pulses, and the place on it where gifts land

    // For popups that show gifts which the player already has. The counters don't include these gifts as long as the result exists.
    [[nodiscard]] HeldGifts HoldBack(const Rewards& rewards) const;

    // Lets each gift fly to the counter or button for its kind. Gifts that have none, for example chests and badges, stay where they are.
    void Collect(const std::vector<Ref<RewardRenderer>>& rewards, HeldGifts held, bool flyToPlayButton);

    bool IsReceiving() const;  // true while something is still flying here

    void PopCoins(HeldAmount coins);
    void PopStars(HeldAmount stars) { Pop(*starEffectController, std::move(stars)); }
    void PopSkipIt(HeldAmount skipIts) { Pop(*skipItEffectController, std::move(skipIts)); }
    virtual void AddUnlimitedLives() { StartRoutine(FlyingFlow("UI/Reward/Renderer/LifeUnlimitedReward")); }
    void JumpToPlayButton(Ref<RewardRenderer> reward, float delay) { JumpTo(reward, playButton, playButtonTarget, delay); }

protected:
    Routine FlyingFlow(std::string livesTemplate);
    void JumpTo(Ref<RewardRenderer> reward, Ref<SceneObject> button, Ref<SceneObject> target, float delay);
    virtual void OnLivesArrived() { lifeSprite->SetSprite("header_heart_unlimited"); }

private:
    static void Pop(CollectingEffectController& effect, HeldAmount held);
};
