#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Rewards/RewardHeader.h"

struct LevelFinishedArgs;

// The header of the home screen. Shows what is in the wallet: coins, stars, lives, and skip-its, which replace watching a video. Rewards
// fly to their counter in the header.
class ApplicationHeader : public RewardHeader {
public:
    Ref<Label> lifeAmount, livesTimer;
    Ref<ButtonAl> lifeButton;

    // When the player comes home from a level, the counters leave out what the level has earned, until it flies to them.
    [[nodiscard]] HeldGifts HoldBackEarnings(const LevelFinishedArgs& args) const;
    // While updates are disabled, the header ignores changes of the wallet.
    void EnableUpdates();
    void DisableUpdates() { _updatesEnabled = false; }
    void AddUnlimitedLives() override;
    void RefillLives();  // only the animation of bought lives; the wallet must be filled separately
    void JumpToUserProfileButton(Ref<RewardRenderer> patch, float delay);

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

// The picture that flies to the counter of lives when the player buys a refill. Shows the number of lives.
class RefillLivesFlyingRenderer : public Component {
public:
    Ref<Label> livesAmount;

private:
    void OnCreated() override;
};
