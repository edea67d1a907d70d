#include "View/Collection/CollectionShardsCollector.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Scene/SceneObject.h"
#include "Features/Collection/CollectionModel.h"
#include "Utility/Log.h"

COMPONENT(CollectionShardsCollector, ItemDisplayer)
COMPONENT(FlyingCollectionShard, CollectingAnimation, lblShards)

void CollectionShardsCollector::OnStarted() {
    CollectionModel::Instance().OnCollectionUpdated.Subscribe(*this, &CollectionShardsCollector::UpdateView);
    UpdateView();
}

void CollectionShardsCollector::UpdateView() { SetCount(CollectionModel::Instance().Shards()); }

void FlyingCollectionShard::OnStarted() { lblShards->SetText(Compose('+', Quantity())); }

void FlyingCollectionShard::OnExpansionDone() { lblShards->Object().SetActive(false); }
