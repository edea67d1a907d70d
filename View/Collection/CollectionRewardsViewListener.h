#pragma once

#include "Engine/Scene/Component.h"
#include "Features/Collection/PuzzleCollectionState.h"
#include "View/Rewards/RewardHeader.h"

#include <optional>

// Shows on the home screen what the player found in album packs, one thing after the other: the pieces, then each picture that they
// completed, then the completed album. Popups that derive from IHandleCollectionRewards show their pieces themselves.
class CollectionRewardsViewListener : public Component {
public:
    static inline Ref<CollectionRewardsViewListener> Instance;  // empty outside the main scene

    bool HasPieces() const { return !_rewards.empty(); }  // returns true if there are pieces that will be shown in a moment
    // Also returns true while waiting for the player.
    bool IsShowingRewards() const { return _showingRewards.IsRunning() || _offeringAlbum.IsRunning(); }
    void ExcludeGifts(const Rewards& gifts);  // call it right after assigning gifts if the caller shows their pieces itself
    void OfferNewAlbum();  // waits some seconds, then until the player is free on the home screen

private:
    void OnCreated() override { Instance = *this; }
    void OnStarted() override;
    void StartPresenting();
    Routine ShowRewards();
    Routine ShowPieces();
    Routine CelebrateSet();
    Routine CelebrateAlbum();
    Routine WaitAndOfferAlbum();
    static bool ShouldIgnorePiecesReward();

    struct CompletedSet {
        CollectionSet set;
        HeldGifts gift;
    };

    Rewards _rewards;
    std::vector<CompletedSet> _sets;
    std::optional<HeldGifts> _albumGifts;  // gifts of a completed album that still has to be celebrated
    RunningRoutine _showingRewards, _offeringAlbum;
};
