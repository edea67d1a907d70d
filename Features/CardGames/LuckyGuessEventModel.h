#pragma once

#include "Features/CardGames/CardGameModel.h"
#include "Features/CardGames/LuckyGuessState.h"

// The result of a guess.
struct LuckyGuessSimulationResult {
    bool result = false;       // the guess was right
    Rewards milestoneRewards;  // the gifts of the milestone that this guess has reached; usually empty
    bool reachedMilestone() const { return !milestoneRewards.empty(); }
};

// The card game Higher or Lower. Each guess about the next card costs a clover, and each right guess is a point.
class LuckyGuessEventModel final : public BaseModel<LuckyGuessEventModel, CardGameModel> {
public:
    LuckyGuessEventModel();

    std::optional<LuckyGuessState>& State() const { return Data<std::optional<LuckyGuessState>>(); }
    LuckyGuessSimulationResult Simulate(LuckyGuessTake take);  // the caller checks that the player has a clover
    Routine FetchLeaderboards() override;

    int32_t CurrencyEarnedIn(const LevelFinishedArgs& level) const override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    LuckyGuessState* StateOrNull() const override { return HasData() && State() ? &*State() : nullptr; }
    const LuckyGuessSettings* SettingsOrNull() const override { return StateOrNull() && State()->settings ? &*State()->settings : nullptr; }
    const ShopOffer* GetOffer() const override;
    BasicWallet& Wallet() const override;
    Routine SendPoint();
};
