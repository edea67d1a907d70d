#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/StreakData.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"

class Card;

// The progress of a streak: the colours of its filled slots.
struct StreakSnapshot {
    int32_t RewardIndex = 0;  // index of the streak in the list of the level
    List<CardColor, 10> Colors;
};

// What a full streak has brought. Copters aren't part of it, because StreakAction sends them.
struct StreakRewardAssigned {
    StreakRewardType type = StreakRewardType::Coins;
    int32_t amount = 0;
    List<Card*> Cards;  // the cards that were put into the stock
    std::optional<std::vector<size_t>> randomCardsLeftBefore;
};

// Interface for level rules that want to know what full streaks bring.
class IStreakListener {
public:
    virtual void OnStreakReward(const StreakRewardAssigned& reward, int32_t change) = 0;  // change is -1 for an undo

protected:
    ~IStreakListener() = default;
};

// Cards that are played one after the other fill the slots of a streak; drawing a card empties it. A full streak pays its reward, twice as
// much if all slots have the same colour. Then the next streak of the level starts.
class StreakController : public LevelRule {
public:
    explicit StreakController(SolitaireEngine& engine);

    int32_t ExtraPropellerAmount = 0;
    int32_t ReducedStreakSize = 0;
    StreakSnapshot CurrentSnapshot;

    bool IsEnabled() const { return !_settings.empty(); }
    const StreakReward& Reward() const { return _settings[static_cast<size_t>(CurrentSnapshot.RewardIndex)].Reward; }
    int SlotCount() const { return SlotCount(CurrentSnapshot); }
    int SlotCount(const StreakSnapshot& snapshot) const;
    int SlotsTillComplete() const { return SlotCount() - static_cast<int>(CurrentSnapshot.Colors.size()); }
    int CalculateCurrentMultiplier() const;
    const CardSettingsInfo* GetNextRandom() const;  // the next card of a Random reward

    void OnSuccessPlay(CardColor color) { CurrentSnapshot.Colors.push_back(color); }
    void ResetCurrentStreak() { CurrentSnapshot.Colors.clear(); }
    StreakRewardAssigned ClaimStreak();
    void OnUndo(const StreakSnapshot& before, const std::optional<StreakRewardAssigned>& reward);

    // What a move does to the streak: nothing, empty it, or fill a slot.
    enum class Step : uint8_t { Nothing, Reset, Fill };
    struct Change {
        Step step = Step::Nothing;
        CardColor color = CardColor::Mixed;
    };
    virtual Change FindChange(BaseUserAction& move) const;

    void OnDealt() override;
    std::string Describe() const override;
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

protected:
    virtual int StartingMultiplier() const { return 2; }
    void Initialize(bool isEnabled, const std::vector<OneStreakData>& streaks);

private:
    int ExtraCopters() const { return Reward().RewardType == StreakRewardType::Propeller ? ExtraPropellerAmount : 0; }
    void AddRandomCards(int count, List<Card*>& cards);
    void MoveCoptersToFirstStreak();

    std::vector<OneStreakData> _settings;  // empty if the level has no such streak
    std::vector<CardSettingsInfo> _randomCards;
    std::vector<size_t> _randomCardsLeft;  // indices of the random cards that are left in this round; the next one is last
};

// The opposite of a StreakController: drawing cards fills the streak, playing a card empties it.
class NextCardStreakController final : public StreakController {
public:
    using StreakController::StreakController;

    Change FindChange(BaseUserAction& move) const override;
    void OnDealt() override;

private:
    int StartingMultiplier() const override { return 1; }
};
