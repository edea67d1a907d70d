#pragma once

#include "View/Rewards/RewardHeader.h"

// Shows every kind of reward and the popups that hand them out, for ./play --show UI/RewardShow and UI/RewardCells. Counts its own coins
// instead of using the player's wallet, and adds new ones before a popup opens, as the game does.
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
