#pragma once

#include "Features/CardGames/BlackJackState.h"
#include "Features/CardGames/CardGameModel.h"

// A milestone that was reached, with its rewards.
struct MilestoneResult {
    Rewards MilestoneRewards;
    int32_t MilestoneIndex = 0;
    int32_t TotalMilestonePoints = 0;  // points that the milestone needed
};

struct BlackJackSimulationResult {
    BlackJackDeal result;
    std::vector<MilestoneResult> milestoneRewards;  // in the order in which they were reached
};

// The card game Twenty-One. Each card costs a chip. The player can stop at any time and gets points for the sum of the cards. The target
// sum gives the most points, but a higher sum gives none.
class BlackJackModel final : public BaseModel<BlackJackModel, CardGameModel> {
public:
    BlackJackModel();

    std::optional<BlackJackState>& State() const { return Data<std::optional<BlackJackState>>(); }
    BlackJackSimulationResult Deal();     // the caller checks that the player has a chip
    BlackJackSimulationResult CashOut();  // the caller checks that there is a card on the table
    void RigForTutorial();                // the next two cards are a jack and an eight
    Routine FetchLeaderboards() override;

    int32_t CurrencyEarnedIn(const LevelFinishedArgs& level) const override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    BlackJackState* StateOrNull() const override { return HasData() && State() ? &*State() : nullptr; }
    const BlackJackSettings* SettingsOrNull() const override { return StateOrNull() && State()->settings ? &*State()->settings : nullptr; }
    const ShopOffer* GetOffer() const override;
    BasicWallet& Wallet() const override;
    BlackJackSimulationResult AddPointsAndClaimMilestones(BlackJackDeal deal);
    Routine SendPoints(int32_t newPoints);
};
