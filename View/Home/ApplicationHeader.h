#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Rewards/RewardHeader.h"

struct LevelFinishedArgs;

// What the player owns, above the home screen: it follows the wallet, and everything that is won flies here.
class ApplicationHeader : public RewardHeader {
public:
    Ref<Label> lifeAmount, livesTimer;
    Ref<ButtonAl> lifeButton;

    // The counters as they were before the level.
    void PrepareViewBeforeAnimation(const LevelFinishedArgs& args);
    // Switched off, only what flies changes them.
    void EnableUpdates();
    void DisableUpdates() { _updatesEnabled = false; }
    void AddUnlimitedLives() override;
    void RefillLives();  // that were bought
    void JumpToUserProfileButton(Ref<RewardRenderer> reward, float delay);

    static std::string GetCountdownString(int64_t timestamp);

private:
    void OnCreated() override;
    void OnLivesArrived() override {
        RewardHeader::OnLivesArrived();
        EnableUpdates();
    }
    void UpdateCurrencies();
    void OnCoinsClicked();
    void OnLivesClicked();
    void OnStarsClicked();
    void OnSkipItsClicked();
    void OnSettingsClicked();
    void RefreshLives();

    bool _updatesEnabled = true;
};

// All the lives that a refill brings, on their way to the heart.
class RefillLivesFlyingRenderer : public Component {
public:
    Ref<Label> livesAmount;

private:
    void OnCreated() override;
};
