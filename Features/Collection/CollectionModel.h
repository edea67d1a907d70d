#pragma once

#include "Features/Collection/PuzzleCollectionState.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

// The album consists of pictures ("sets" in code), and a picture consists of pieces, which come in packs. A pack is a reward like any
// other and is opened as soon as it is assigned. Duplicate pieces become shards ("scraps" on the screen), which buy chests. Each complete
// picture gives a gift, and so does the complete album. The player can then start the same album again, until its end time.
class CollectionModel : public BaseModel<CollectionModel> {
public:
    static constexpr int32_t CoinsPerLatePiece = 50;  // for each piece that arrives while no album is started

    Event<> OnCollectionUpdated{"album updated"};  // raised after each save, so redraw only once a frame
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
    bool ShouldForceFinishCurrentCollection() const;  // false until the server's time is known
    bool IsFinished() const;
    bool ShowMainRewardsFlow() const { return IsAvailable() && State()->ShowMainRewardsFlow; }

    // Returns null if there is no album. Logins and the end of an album replace the state. So don't keep pointers to sets and pieces,
    // only their ids.
    PuzzleCollectionState* State() const { return IsAvailable() ? &*Saved() : nullptr; }
    int32_t Shards() const { return IsAvailable() ? State()->Shards : 0; }
    std::string SkinName() const { return IsAvailable() ? State()->Settings.themeKey : std::string(); }
    std::string GetLocalizedThemeName() const;
    int GetTotalPieces() const;
    int GetFoundPieces() const;
    int32_t GetDuplicateValue(const CollectionPiece& piece) const;
    Rewards CurrentRewards() const { return RewardsOf(Completion::Next); }  // for completing the album the next time
    Rewards GetClaimedAlbumRewards() const { return RewardsOf(Completion::Last); }  // for the last completion of the album
    std::vector<int32_t> GetPossibleBadgeRewardIds() const;

    bool HasRewardsInFamily() const { return IsAvailable() && _puzzleCollectionMsg->settings.familyHasCollectionRewards; }
    bool HasRewardsInDailyBonus() const { return IsAvailable() && _puzzleCollectionMsg->settings.dailyBonusHasCollectionRewards; }
    bool HasRewardsInArea() const { return CanBeUsedInRewards() && _puzzleCollectionMsg->settings.numOfAreaRewards > 0; }
    Reward AreaCollectionReward() const { return {RewardType::CollectionPiece, _puzzleCollectionMsg->settings.numOfAreaRewards, 0, {}}; }
    int64_t ShardDonationTimeoutInHours() const;
    int32_t CoinsPerShardDonation() const;

    void StartNewCollection();  // starts the next album or the same one again, if ShouldStartNew
    void FinishCollection();    // also asks the server for the next album
    void ClaimPieces(Reward& reward, RewardSource source);  // opens a pack
    void AddShards(int32_t amount);
    // Buys a chest with shards. Returns its contents, or nothing if there aren't enough shards.
    Rewards Craft(const CollectionCraftChest& collectionCraftChest);
    void MarkSetAsSeen(CollectionSet& set);

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void SaveState() override;

private:
    static std::optional<PuzzleCollectionState>& Saved() { return Data<std::optional<PuzzleCollectionState>>(); }
    bool IsUsable() const { return IsUnlocked() && HasResourcesDownloaded(); }
    enum class Completion : uint8_t { Last, Next };
    Rewards RewardsOf(Completion completion) const;
    void SyncData(const LoginResponse& loginResponse, bool isOpen = false);
    Routine RequestNextAlbum();
    void UpdateAlbum(const LoginResponse& loginResponse);
    void PrepareForStart();
    void ClaimSet(CollectionSet& set);
    void ClaimAlbum();
    void UpdateAlbumHeader();

    std::optional<PuzzleCollectionMsg> _puzzleCollectionMsg;  // from the last login answer
};
