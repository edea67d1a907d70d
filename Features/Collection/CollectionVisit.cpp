#include "Features/Collection/CollectionModel.h"
#include "Players/Visit.h"

// Usually saves the shards for the most expensive chest.
static bool FillAlbum(SimulatedPlayer& player) {
    constexpr int VisitsOfPatience = 100;
    auto& album = CollectionModel::Instance();
    if (album.ShouldForceFinishCurrentCollection())
        album.FinishCollection();
    album.StartNewCollection();
    if (!album.CanBeUsedInRewards())
        return false;
    auto chests = album.State()->Settings.craftSettings.chests;
    auto chest = player.random.Range(0, VisitsOfPatience) == 0 ? player.random.Pick(chests) : chests.back();
    if (album.Shards() < chest.price || !player.Pays(chest.price, RewardType::CollectionShard))
        return false;
    player.Receive(album.Craft(chest));
    return true;
}

VISIT(Album, FillAlbum)
