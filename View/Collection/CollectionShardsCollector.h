#pragma once

#include "View/Rewards/CollectingAnimation.h"

// How many scraps the player has.
class CollectionShardsCollector : public ItemDisplayer {
private:
    void OnStarted() override;
    void UpdateView();
};

// A scrap on its way there, which says how many it stands for.
class FlyingCollectionShard : public CollectingAnimation {
public:
    Ref<Label> lblShards;

private:
    void OnStarted() override;
    void OnExpansionDone() override;
};
