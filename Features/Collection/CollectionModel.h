#pragma once

#include "Features/Collection/PuzzleCollectionState.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

// The album: pictures, cut into pieces that come in packs. A pack is a reward like any other; it is opened at the moment when it
// is assigned. Double pieces become scraps ("shards"), and scraps buy chests. A full picture pays a gift, all of them pay another,
// and then the player may begin anew until the album ends.
class CollectionModel : public BaseModel<CollectionModel> {
public:
    static constexpr int32_t CoinsPerLatePiece = 50;  // for what arrives while no album has been begun

    Event<> OnCollectionUpdated{"album updated"};  // after each save: redraw once a frame
    Event<> OnNewCollectionStarted{"album started"};
    Event<> OnCollectionFinished{"album finished"};
    Event<> OnAlbumCompleted{"album completed"};
    Event<const Reward&> OnPiecesClaimed{"pack opened"};
    Event<const CollectionSet&> OnSetCompleted{"picture completed"};

    bool IsAvailable() const { return HasData() && _puzzleCollectionMsg && Saved(); }
    bool IsUnlocked() const;
    int UnlockLevel() const { return _puzzleCollectionMsg ? _puzzleCollectionMsg->unlockLevel : 0; }
    bool HasResourcesDownloaded() const;
    bool CanBeUsedInRewards() const { return IsUsable() && State()->IsStarted; }
    bool ShouldStartNew() const { return IsUsable() && !IsFinished() && (!State()->IsStarted || State()->IsComplete()); }
    bool ShouldForceFinishCurrentCollection() const;  // not before the server has said what time it is
    bool IsFinished() const;
    bool ShowMainRewardsFlow() const { return IsAvailable() && State()->ShowMainRewardsFlow; }

    // Null without an album. It is replaced at a login and when an album ends: keep ids, and look them up.
    PuzzleCollectionState* State() const { return IsAvailable() ? &*Saved() : nullptr; }
    int32_t Shards() const { return IsAvailable() ? State()->Shards : 0; }
    std::string SkinName() const { return IsAvailable() ? State()->Settings.themeKey : std::string(); }
    std::string GetLocalizedThemeName() const;
    int GetTotalPieces() const;
    int GetFoundPieces() const;
    int32_t GetDuplicateValue(const CollectionPiece& piece) const;
    Rewards CurrentRewards() const { return RewardsOf(0); }  // of the next completion
    Rewards GetClaimedAlbumRewards() const { return RewardsOf(-1); }  // of the last one
    std::vector<int32_t> GetPossibleBadgeRewardIds() const;

    bool HasRewardsInFamily() const { return IsAvailable() && _puzzleCollectionMsg->settings.familyHasCollectionRewards; }
    bool HasRewardsInDailyBonus() const { return IsAvailable() && _puzzleCollectionMsg->settings.dailyBonusHasCollectionRewards; }
    bool HasRewardsInArea() const { return CanBeUsedInRewards() && _puzzleCollectionMsg->settings.numOfAreaRewards > 0; }
    Reward AreaCollectionReward() const { return {RewardType::CollectionPiece, _puzzleCollectionMsg->settings.numOfAreaRewards, 0, {}}; }
    int64_t ShardDonationTimeoutInHours() const;
    int32_t CoinsPerShardDonation() const;

    void StartNewCollection();  // or the same one again; only when ShouldStartNew
    void FinishCollection();    // and asks for the next one
    void ClaimPieces(Reward& reward, RewardSource source);  // opens a pack
    void AddShards(int32_t amount);
    Rewards Craft(const CollectionCraftChest& collectionCraftChest);  // what was in it; nothing when there are too few scraps
    void MarkSetAsSeen(CollectionSet& set);

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void SaveState() override;

private:
    static std::optional<PuzzleCollectionState>& Saved() { return Data<std::optional<PuzzleCollectionState>>(); }
    bool IsUsable() const { return IsUnlocked() && HasResourcesDownloaded(); }
    Rewards RewardsOf(int completion) const;  // counted from the next one
    void SyncData(const LoginResponse& loginResponse);
    Routine AskForNext();
    void TakeNext(const LoginResponse& loginResponse);
    void PrepareForStart();
    void ClaimSet(CollectionSet& set);
    void ClaimAlbum();
    void TellServer();

    std::optional<PuzzleCollectionMsg> _puzzleCollectionMsg;  // of the last login
};
