#pragma once

#include "View/Rewards/CollectingAnimation.h"

// The counter for the player's scraps.
class CollectionShardsCollector : public ItemDisplayer {
private:
    void OnStarted() override;
    void UpdateView();
};

// A scrap that flies to that counter. Its label tells how many scraps it stands for.
class FlyingCollectionShard : public CollectingAnimation {
public:
    Ref<Label> lblShards;

private:
    void OnStarted() override;
    void OnExpansionDone() override;
};
