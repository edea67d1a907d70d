#pragma once

#include "Features/CardGames/CardGameModel.h"
#include "Features/CardGames/LuckyGuessState.h"

// What a guess has brought.
struct LuckyGuessSimulationResult {
    bool result = false;       // it was right
    Rewards milestoneRewards;  // it has opened this gift
    bool reachedMilestone() const { return !milestoneRewards.empty(); }
};

// Higher or Lower: a clover buys a guess about the next card, and each right one is a point.
class LuckyGuessEventModel final : public BaseModel<LuckyGuessEventModel, CardGameModel> {
public:
    LuckyGuessEventModel();

    std::optional<LuckyGuessState>& State() const { return Data<std::optional<LuckyGuessState>>(); }
    LuckyGuessSimulationResult Simulate(LuckyGuessTake take);  // whoever asks sees to it that there is a clover
    Routine FetchLeaderboards() override;

    int32_t EarnedBy(const LevelFinishedArgs& level) const override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return WantsNews(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    LuckyGuessState* HeldState() const override { return HasData() && State() ? &*State() : nullptr; }
    const LuckyGuessSettings* HeldSettings() const override { return HeldState() && State()->settings ? &*State()->settings : nullptr; }
    const ShopOffer* GetOffer() const override;
    BasicWallet& Wallet() const override;
    Routine TellPoint();
};
