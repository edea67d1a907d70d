#pragma once

#include "View/Rewards/CollectingAnimation.h"

// The counter for the player's shards, which players know as scraps.
class CollectionShardsCollector : public ItemDisplayer {
private:
    void OnStarted() override;
    void UpdateView();
};

// Shards that fly to the counter. The label shows how many shards they are.
class FlyingCollectionShard : public CollectingAnimation {
public:
    Ref<Label> lblShards;

private:
    void OnStarted() override;
    void OnExpansionDone() override;
};
