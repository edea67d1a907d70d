#pragma once

#include "Features/HiddenGarden/HiddenGardenState.h"
#include "GameMechanics/Data/RewardType.h"

// The game Hidden Garden. The player spends gloves to remove the grass from a table, shown as a garden bed. A card is found when no grass
// covers it any more. When all cards of a table are found, the player can collect its gifts, shown as a pot, and the next table begins.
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
    bool CanClaim(int32_t tableStage) const;  // true once the table is finished, even if the player has collected its gifts
    bool HasRewardsForClaim() const;
    Rewards Claim(int32_t tableStage);  // gives the gifts of a table and returns them; empty if they can't be collected
    Rewards ClaimLastGardens();         // gives the gifts that weren't collected before the event ended

    void AddGloves(int32_t amount);  // as if won levels had given them
    void ResetState();
    void RigForTutorial();  // gives gloves if the player has fewer than two

    int32_t CurrencyEarnedIn(const LevelFinishedArgs& level) const override;
    void PrepareLevel(LevelConfig& config) override;
    void SaveState() override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    // Returns null if no table could be created. In this case, there is no event.
    const HiddenGardenState* StateOrNull() const override { return HasData() && State() && State()->CurrentTable ? &*State() : nullptr; }
    const HiddenGardenSettings* SettingsOrNull() const override {
        return StateOrNull() && State()->settings ? &*State()->settings : nullptr;
    }
    BasicWallet& Wallet() const override;
    Rewards FindUncollected() const;
    void OnCurrencyEarned(int32_t amount) override { State()->TotalGlovesEarned += amount; }
};
