#pragma once

#include "Features/HappyMeal/HappyMealState.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/LiveEvents/IMiniGame.h"

// The result of placing a jar.
struct HappyMealActionResult {
    size_t JarIndex = 0;  // the jar's place on the shelf, from 0
    HappyMealChoice UserChoice;
    bool AllJarUsed = false;       // the shelf was full and has been checked
    HappyMealChoices PrevChoices;  // the checked shelf
    bool SameOrder = false;        // the player had tried this order before, and got back what the jars have cost
    bool NewStage = false;         // all jars were right, so the stage is finished
    ::Reward Reward;               // for the finished stage
    Rewards MainRewards;           // for all stages together; empty if this wasn't the last stage
};

// The game Secret Recipe. The player puts spice jars on a shelf and has to find out their right order. Each jar that is placed costs a
// rainbow jar. Each stage has an order of its own, and is shown as a page of a recipe book.
class HappyMealModel final : public BaseModel<HappyMealModel, MiniGameModel>, public IMiniGame {
public:
    HappyMealModel() : BaseModel(RewardType::RainbowJar) {}

    std::optional<HappyMealState>& State() const { return Data<std::optional<HappyMealState>>(); }
    bool IsFullyCompleted() const { return IsActive() && State()->FullyCompleted; }
    bool ShowEvent() const override { return IsActive() && !State()->FullyCompleted; }
    bool CanEarnJars() const { return ShowEvent(); }

    // The caller checks that the player has a rainbow jar, and that `jar` is on the tray.
    HappyMealActionResult PickJar(HappyMealJar jar);
    int GetNumUnusedJars() const;
    void ResetState();
    // Prepares the tutorial: the first jar on the tray is right for the first place, and the second jar is wrong for the second
    // place. Gives rainbow jars if the player has fewer than five.
    void RigForTutorial();

    int32_t CurrencyEarnedIn(const LevelFinishedArgs& level) const override;
    void PrepareLevel(LevelConfig& config) override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return NeedsSync(State(), reason, IsUnlocked(), IsActive()); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

    int64_t GetEndTimestamp() const override { return EndTimestamp(); }
    std::string GetCurrencySpriteName() const override { return "jar_currency"; }
    int GetCurrentPoints() const override { return State()->Stage.CurrentChoices.CountHits(); }
    int GetNextMilestonePoints() const override { return static_cast<int>(State()->Stage.Cells.size()); }
    std::vector<MiniGameMilestone> GetMilestonesList() const override;
    int GetCurrentRewardIndex() const override { return State()->StageIndex; }
    MiniGameMilestone GetCurrentMilestone() const override { return {GetNextMilestonePoints(), {State()->Stage.Reward}}; }
    std::string GetTitle() const override;
    bool ForceShowExactOneReward() const override { return true; }

private:
    const HappyMealState* StateOrNull() const override { return HasData() && State() ? &*State() : nullptr; }
    const HappyMealSettings* SettingsOrNull() const override { return StateOrNull() && State()->settings ? &*State()->settings : nullptr; }
    BasicWallet& Wallet() const override;
    void OnCurrencyEarned(int32_t amount) override { State()->TotalEarnedPoints += amount; }
    Rewards MoveToNextStage();  // after the last stage, returns the rewards for all stages together
};
