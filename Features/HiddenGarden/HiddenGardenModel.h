#pragma once

#include "Features/HiddenGarden/HiddenGardenState.h"
#include "GameMechanics/Data/RewardType.h"

// The game Hidden Garden. A glove removes a tile of grass. A card is found when no grass covers it any more. When all cards of a bed are
// found, the player can collect its pot, and the next bed begins.
class HiddenGardenModel final : public BaseModel<HiddenGardenModel, MiniGameModel> {
public:
    HiddenGardenModel() : BaseModel(RewardType::Gloves) {}

    std::optional<HiddenGardenState>& State() const { return Data<std::optional<HiddenGardenState>>(); }
    bool IsFullyCompleted() const { return IsActive() && State()->FullCompleted; }
    bool ShowEvent() const override { return IsActive() && (!State()->FullCompleted || HasRewardsForClaim()); }
    bool CanEarnGloves() const { return IsActive() && !State()->FullCompleted && !State()->IsReachedMaxGloves(); }

    // Removes the grass of a cell. Returns the card that this uncovers, if any. Does nothing if the player has no glove.
    std::optional<HiddenGardenCard> OnCellClicked(CellId cell);

    bool HasClaimed(int32_t tableStage) const;
    bool CanClaim(int32_t tableStage) const;  // its bed is finished; also true if the player has collected it
    bool HasRewardsForClaim() const;
    Rewards Claim(int32_t tableStage);  // returns what the player has got; empty if the pot can't be collected
    Rewards ClaimLastGardens();         // gives the pots that weren't collected before their garden ended

    void AddGloves(int32_t amount);  // as if won levels had given them
    void ResetState();
    void RigForTutorial();  // gives gloves if the player has fewer than two

    int32_t EarnedBy(const LevelFinishedArgs& level) const override;
    void PrepareLevel(LevelConfig& config) override;
    void SaveState() override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    // Null if no bed could be created: then there is no event.
    const HiddenGardenState* HeldState() const override { return HasData() && State() && State()->CurrentTable ? &*State() : nullptr; }
    const HiddenGardenSettings* HeldSettings() const override { return HeldState() && State()->settings ? &*State()->settings : nullptr; }
    BasicWallet& Wallet() const override;
    Rewards FindUncollected() const;
    void OnEarned(int32_t amount) override { State()->TotalGlovesEarned += amount; }
};
