#include "Features/Collection/CollectionModel.h"
#include "Players/Visit.h"

// Usually saves the shards for the most expensive chest.
static bool FillAlbum(Guest& guest) {
    constexpr int VisitsOfPatience = 100;
    auto& album = CollectionModel::Instance();
    if (album.ShouldForceFinishCurrentCollection())
        album.FinishCollection();
    album.StartNewCollection();
    if (!album.CanBeUsedInRewards())
        return false;
    auto chests = album.State()->Settings.craftSettings.chests;
    auto chest = guest.random.Range(0, VisitsOfPatience) == 0 ? guest.random.Pick(chests) : chests.back();
    if (album.Shards() < chest.price || !guest.Pays(chest.price, RewardType::CollectionShard))
        return false;
    guest.Receive(album.Craft(chest));
    return true;
}

VISIT(Album, FillAlbum)
