#pragma once

#include "Features/HiddenGarden/HiddenGardenState.h"

// Hidden Garden: a glove lifts a tile of grass. A card that nothing covers any more is found, and when all are, the bed's pot can
// be collected and the next bed comes.
class HiddenGardenModel final : public BaseModel<HiddenGardenModel, MiniGameModel> {
public:
    HiddenGardenModel() : BaseModel(RewardType::Gloves) {}

    std::optional<HiddenGardenState>& State() const { return Data<std::optional<HiddenGardenState>>(); }
    bool IsFullyCompleted() const { return IsActive() && State()->FullCompleted; }
    bool ShowEvent() const override { return IsActive() && (!State()->FullCompleted || HasRewardsForClaim()); }
    bool CanEarnGloves() const { return IsActive() && !State()->FullCompleted && !State()->IsReachedMaxGloves(); }

    // The card that was found, if any. Without a glove nothing happens.
    std::optional<HiddenGardenCard> OnCellClicked(CellId cell);

    bool HasClaimed(int32_t tableStage) const;
    bool CanClaim(int32_t tableStage) const;  // its bed is done; whether the player has it already or not
    bool HasRewardsForClaim() const;
    Rewards Claim(int32_t tableStage);  // what the player has got: nothing for a pot that can't be collected
    Rewards ClaimLastGardens();         // all pots that still waited when their garden ended

    void AddGloves(int32_t amount);  // as if levels had brought them
    void ResetState();
    void RigForTutorial();  // two gloves at least

    int32_t EarnedBy(const LevelFinishedArgs& level) const override;
    void PrepareLevel(LevelConfig& config) override;
    void SaveState() override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return WantsNews(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    // An event whose first bed doesn't work out is none.
    const HiddenGardenState* HeldState() const override { return HasData() && State() && State()->CurrentTable ? &*State() : nullptr; }
    const HiddenGardenSettings* HeldSettings() const override { return HeldState() && State()->settings ? &*State()->settings : nullptr; }
    BasicWallet& Wallet() const override;
    Rewards FindUncollected() const;
    void OnEarned(int32_t amount) override { State()->TotalGlovesEarned += amount; }
};
