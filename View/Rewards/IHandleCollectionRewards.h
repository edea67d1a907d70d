#pragma once

// Base of popups that show the album pieces of their packs themselves. While a popup of this kind is open, CollectionRewardsViewListener
// doesn't show new pieces.
struct IHandleCollectionRewards {
protected:
    ~IHandleCollectionRewards() = default;
};
