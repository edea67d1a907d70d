#pragma once

#include "Features/HappyMeal/HappyMealState.h"
#include "Model/LiveEvents/IMiniGame.h"

// What a jar has brought.
struct HappyMealActionResult {
    size_t JarIndex = 0;  // where it went
    HappyMealChoice UserChoice;
    bool AllJarUsed = false;       // the shelf was full, and has been judged:
    HappyMealChoices PrevChoices;  // so
    bool SameOrder = false;        // as one before: what was paid for it came back
    bool NewStage = false;         // all was right
    ::Reward Reward;               // and this was for it
    Rewards MainRewards;           // for the whole book, with its last page
};

// Secret Recipe: spice jars belong on a shelf in an order that nobody tells. Each one placed costs a rainbow jar.
class HappyMealModel final : public BaseModel<HappyMealModel, MiniGameModel>, public IMiniGame {
public:
    HappyMealModel() : BaseModel(RewardType::RainbowJar) {}

    std::optional<HappyMealState>& State() const { return Data<std::optional<HappyMealState>>(); }
    bool IsFullyCompleted() const { return IsActive() && State()->FullyCompleted; }
    bool ShowEvent() const override { return IsActive() && !State()->FullyCompleted; }
    bool CanEarnJars() const { return ShowEvent(); }

    // Whoever asks sees to it that there is a rainbow jar, and that this one stands on the tray.
    HappyMealActionResult PickJar(HappyMealJar jar);
    int GetNumUnusedJars() const;
    void ResetState();
    // The first jar of the tray is the right one to begin with, the second one is wrong; and there are five to play with.
    void RigForTutorial();

    int32_t EarnedBy(const LevelFinishedArgs& level) const override;
    void PrepareLevel(LevelConfig& config) override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return WantsNews(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

    int64_t GetEndTimestamp() const override { return EndTimestamp(); }
    std::string GetCurrencySpriteName() const override { return "jar_currency"; }
    int GetCurrentPoints() const override { return State()->Stage.CurrentChoices.Hits(); }
    int GetNextMilestonePoints() const override { return static_cast<int>(State()->Stage.Cells.size()); }
    std::vector<MiniGameMilestone> GetMilestonesList() const override;
    int GetCurrentRewardIndex() const override { return State()->StageIndex; }
    MiniGameMilestone GetCurrentMilestone() const override { return {GetNextMilestonePoints(), {State()->Stage.Reward}}; }
    std::string GetTitle() const override;
    bool ForceShowExactOneReward() const override { return true; }

private:
    const HappyMealState* HeldState() const override { return HasData() && State() ? &*State() : nullptr; }
    const HappyMealSettings* HeldSettings() const override { return HeldState() && State()->settings ? &*State()->settings : nullptr; }
    BasicWallet& Wallet() const override;
    void OnEarned(int32_t amount) override { State()->TotalEarnedPoints += amount; }
    Rewards MoveToNextStage();  // what the whole book brings, once it is done
};
