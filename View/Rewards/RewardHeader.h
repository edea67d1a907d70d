#pragma once

#include "View/Rewards/CollectingEffectController.h"
#include "View/Rewards/RewardRenderer.h"

// Where gifts go at "Collect": the counters, the heart and the Play button of a screen. The wallet has them already, so a
// counter is held back until things arrive. A screen leaves out what it doesn't have.
class RewardHeader : public Component {
public:
    Ref<CollectingEffectController> coinEffectController, starEffectController, skipItEffectController;
    TemplateRef coinsAmountFlyout;
    Ref<SceneObject> refillPopHolder;  // where lives appear, before they fly to the heart
    Ref<AtlasImage> lifeSprite;
    Ref<SceneObject> playButton, playButtonTarget;  // what pulses, and where things land on it

    // What a popup hands over is credited before it opens. The counters leave it out from then on, until the popup goes.
    void HoldBack(const Rewards& rewards) { Reserve(rewards, 1); }
    void GiveBack(const Rewards& rewards) { Reserve(rewards, -1); }

    // Every cell goes where its kind belongs. What stays where it is, chests and badges say, isn't touched.
    void Collect(const std::vector<Ref<RewardRenderer>>& rewards, bool flyToPlayButton);

    bool IsReceiving() const;  // something is still on its way here

    void ReserveCoins(int32_t amount) { coinEffectController->itemDisplayer->Reserve(amount); }
    void ReserveSkipIt(int32_t amount) { skipItEffectController->itemDisplayer->Reserve(amount); }
    void PopCoins(int32_t amount);
    void PopStars(int32_t amount) { Pop(*starEffectController, amount); }
    void PopSkipIt(int32_t amount) { Pop(*skipItEffectController, amount); }
    virtual void AddUnlimitedLives() { StartRoutine(FlyingFlow("UI/Reward/Renderer/LifeUnlimitedReward")); }
    void JumpToPlayButton(Ref<RewardRenderer> reward, float delay) { JumpTo(reward, playButton, playButtonTarget, delay); }

protected:
    // A picture of lives pops up, waits, and flies to the heart.
    Routine FlyingFlow(std::string lives);
    // Into the middle of `target`; then `button` pulses.
    void JumpTo(Ref<RewardRenderer> reward, Ref<SceneObject> button, Ref<SceneObject> target, float delay);
    virtual void OnLivesArrived() { lifeSprite->SetSprite("header_heart_unlimited"); }

private:
    void Reserve(const Rewards& rewards, int sign);
    static void Pop(CollectingEffectController& effect, int32_t amount);
};
