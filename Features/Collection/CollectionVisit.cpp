#include "Features/Collection/CollectionModel.h"
#include "Players/Visit.h"

// Buys a chest with shards, the currency of the album. Usually saves them for the most expensive chest.
static bool BuyChest(SimulatedPlayer& player) {
    // Real players see the end and the start of an album at home.
    auto& album = CollectionModel::Instance();
    if (album.ShouldForceFinishCurrentCollection())
        album.FinishCollection();
    album.StartNewCollection();  // does nothing while an album is running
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
