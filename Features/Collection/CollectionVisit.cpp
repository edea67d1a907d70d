#include "Features/Collection/CollectionModel.h"
#include "Players/Visit.h"

// Usually saves the shards for the most expensive chest.
static bool BuyChest(SimulatedPlayer& player) {
    auto& album = CollectionModel::Instance();
    if (album.ShouldForceFinishCurrentCollection())
        album.FinishCollection();
    album.StartNewCollection();
    if (!album.CanBeUsedInRewards())
        return false;

    constexpr int VisitsPerRandomChest = 100;
    auto chests = album.State()->Settings.craftSettings.chests;
    bool wantsRandomChest = player.random.Range(0, VisitsPerRandomChest) == 0;
    auto chest = wantsRandomChest ? player.random.Pick(chests) : chests.back();
    if (album.Shards() < chest.price || !player.AgreesToPay(chest.price, RewardType::CollectionShard))
        return false;

    player.Receive(album.Craft(chest));
    return true;
}

VISIT(Album, BuyChest)
