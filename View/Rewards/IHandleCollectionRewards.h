#pragma once

// A popup that shows the album pieces of the packs that it hands out. While one is open, they don't open by themselves.
struct IHandleCollectionRewards {
protected:
    ~IHandleCollectionRewards() = default;
};
