#pragma once

#include "Features/CardGames/BlackJackState.h"
#include "Features/CardGames/CardGameModel.h"

// A gift that the points have opened.
struct MilestoneResult {
    Rewards MilestoneRewards;
    int32_t MilestoneIndex = 0;
    int32_t TotalMilestonePoints = 0;  // that it needed
};

struct BlackJackSimulationResult {
    BlackJackDeal result;
    std::vector<MilestoneResult> milestoneRewards;  // in their order
};

// Twenty-One: a chip brings a card. Whoever stops in time gets points for what the cards add up to, most for the target itself.
class BlackJackModel final : public BaseModel<BlackJackModel, CardGameModel> {
public:
    BlackJackModel();

    std::optional<BlackJackState>& State() const { return Data<std::optional<BlackJackState>>(); }
    BlackJackSimulationResult Deal();     // whoever asks sees to it that there is a chip
    BlackJackSimulationResult CashOut();  // and here that there is a card
    void RigForTutorial();                // the next two cards are a jack and an eight
    Routine FetchLeaderboards() override;

    int32_t EarnedBy(const LevelFinishedArgs& level) const override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return WantsNews(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    BlackJackState* HeldState() const override { return HasData() && State() ? &*State() : nullptr; }
    const BlackJackSettings* HeldSettings() const override { return HeldState() && State()->settings ? &*State()->settings : nullptr; }
    const ShopOffer* GetOffer() const override;
    BasicWallet& Wallet() const override;
    BlackJackSimulationResult Pay(BlackJackDeal deal);
    Routine TellPoints(int32_t newPoints);
};
