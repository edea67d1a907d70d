#pragma once

#include "View/Rewards/RewardHeader.h"

// Shows every kind of reward and the popups that hand them out, for ./play --show UI/RewardShow and UI/RewardCells. Counts its own coins
// instead of using the player's wallet, and adds new ones before a popup opens, as the game does.
class RewardShow : public Component {
public:
    Ref<RewardHeader> header;
    std::vector<Ref<SceneObject>> cells;  // filled with one of each kind

    void ShowOne() { GiveRewards(1); }
    void ShowThree() { GiveRewards(3); }
    void ShowTwelve() { GiveRewards(12); }
    void ShowSixteen() { GiveRewards(16); }
    void ShowCoins();
    void Spend();
    void OpenBox();

private:
    void OnStarted() override;
    void GiveRewards(size_t count);
    void Credit(const Rewards& rewards);
    void UpdateHeader();

    int64_t _coins = 1000, _skipIts = 3;
};
