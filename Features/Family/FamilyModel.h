#pragma once

#include "Features/Family/FamilyData.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

enum class QuestState : uint8_t { Active, Reroll };  // a wish, or a rest until the next one

// The family at the door, then in the house. Everybody wishes for something that happens in levels and gives a treat for it;
// some treats are sticky notes, which fill a bar and open a chest. Screens name people by their ids, since a login replaces
// their records.
class FamilyModel final : public BaseModel<FamilyModel> {
public:
    Event<> OnFamilyUnlocked{"family unlocked"};
    Event<FamilyCharacterId> OnCharacterUnlocked{"somebody of the family unlocked"}, OnClaimedTreat{"treat claimed"},
        OnBuyTreat{"treat bought"};
    std::vector<FamilyCharacterId> LastLevelCompleted;  // whose wish came true in the last level, and nobody has shown it yet

    bool HasReachedUnlockedLevel() const { return LastLevelWon() >= FamilySettings::Instance().UnlockLevel; }
    bool IsUnlocked() const;
    std::vector<FamilyCharacterId> Characters() const;  // whoever waits for the player comes first
    const FamilyCharacterData* Find(FamilyCharacterId id) const;  // null: there is nobody of that name
    QuestState CurrentState(FamilyCharacterId id);  // ends what is over: a wish or a rest
    int32_t CalculateBuyPrice(FamilyCharacterId id) const { return Find(id)->Settings()->StartReviveCost; }

    const QuestCurrentMilestoneSettings* CurrentMilestoneSettings() const;  // null: there is no bar
    std::vector<Reward> GetCurrentRewards() const;                          // of its chest
    bool CanClaimMilestone() const;

    void UnlockFamily();
    void UnlockCharacter(FamilyCharacterId id);
    bool ClaimQuest(FamilyCharacterId id);                // whether there was a treat
    bool BuyTreat(FamilyCharacterId id, int64_t price);   // ends a rest; whether there was one
    std::vector<Reward> ClaimMilestone();                 // pays the chest with sticky notes, and begins the next bar

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

private:
    FamilyCharacterData* FindData(FamilyCharacterId id) const;
    std::vector<FamilyCharacterData*> Family() const;  // whom the settings know
};
