#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/StreakData.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"

class Card;

// How far a streak has come: the colours of its filled slots.
struct StreakSnapshot {
    int32_t RewardIndex = 0;  // which of the level's streaks it is
    List<CardColor, 10> Colors;
};

// What a full streak has brought. Copters are sent by the move.
struct StreakRewardAssigned {
    StreakRewardType type = StreakRewardType::Coins;
    int32_t amount = 0;
    List<Card*> Cards;  // in the stock now
    std::optional<std::vector<size_t>> surprisesBefore;
};

// A rule of the level that hears what full streaks bring.
class IStreakListener {
public:
    virtual void OnStreakReward(const StreakRewardAssigned& reward, int32_t change) = 0;  // -1 takes it back

protected:
    ~IStreakListener() = default;
};

// Cards played one after the other fill the slots of a streak; a draw empties it. A full one pays, twice as much if all slots
// have one colour, and the next of the level's streaks begins.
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
    const CardSettingsInfo* GetNextRandom() const;  // the surprise that comes next

    void OnSuccessPlay(CardColor color) { CurrentSnapshot.Colors.push_back(color); }
    void ResetCurrentStreak() { CurrentSnapshot.Colors.clear(); }
    StreakRewardAssigned ClaimStreak();
    void OnUndo(const StreakSnapshot& before, const std::optional<StreakRewardAssigned>& reward);

    // Whether this move fills a slot or empties the streak.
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
    int ExtraAmount() const { return Reward().RewardType == StreakRewardType::Propeller ? ExtraPropellerAmount : 0; }
    void AddSurprises(int count, List<Card*>& cards);
    void BringCoptersForward();

    std::vector<OneStreakData> _settings;  // none: it doesn't run in this level
    std::vector<CardSettingsInfo> _randomCards;
    std::vector<size_t> _surprises;  // still to come in this round, the next one last
};

// The other way round: draws fill it, a card that is played empties it.
class NextCardStreakController final : public StreakController {
public:
    using StreakController::StreakController;

    Change FindChange(BaseUserAction& move) const override;
    void OnDealt() override;

private:
    int StartingMultiplier() const override { return 1; }
};
