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

    static std::string GetCountdownString(int64_t timestamp);

private:
    void OnCreated() override;
    void OnLivesArrived() override {
        RewardHeader::OnLivesArrived();
        EnableUpdates();
    }
    void UpdateCurrencies();
    void RefreshLives();

    bool _updatesEnabled = true;
};
