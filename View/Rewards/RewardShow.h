#pragma once

#include "View/Rewards/RewardHeader.h"

// Behind ./play --show UI/RewardShow and UI/RewardCells: every kind of reward, the popups that hand them out, and a purse
// that is credited before, as the wallet is.
class RewardShow : public Component {
public:
    Ref<RewardHeader> header;
    std::vector<Ref<SceneObject>> cells;  // filled with one of each kind

    void ShowOne() { Give(1); }
    void ShowThree() { Give(3); }
    void ShowTwelve() { Give(12); }
    void ShowSixteen() { Give(16); }
    void ShowCoins();
    void Spend();
    void OpenBox();

private:
    void OnStarted() override;
    void Give(size_t count);
    void Credit(const Rewards& rewards);
    void UpdateHeader();

    int64_t _coins = 1000, _skipIts = 3;
};
