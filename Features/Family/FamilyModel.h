#pragma once

#include "Features/Family/FamilyData.h"
#include "Model/BaseModel.h"
#include "Utility/Event.h"

enum class QuestState : uint8_t { Active, Reroll };  // a quest, or the break before the next one

// The family, whose members the player unlocks one after the other. Each unlocked member has a quest for the player's levels, and gives a
// treat for it. Some treats are sticky notes, which fill the bar of a milestone and then open its chest. Screens keep the ids of members
// instead of pointers, because a login replaces the records.
class FamilyModel final : public BaseModel<FamilyModel> {
public:
    Event<> OnFamilyUnlocked{"family unlocked"};
    Event<FamilyCharacterId> OnCharacterUnlocked{"family member unlocked"}, OnClaimedTreat{"treat claimed"}, OnBuyTreat{"treat bought"};
    // Members whose quest was completed in the last level, until a screen has shown this.
    std::vector<FamilyCharacterId> LastLevelCompleted;

    bool HasReachedUnlockedLevel() const { return LastLevelWon() >= FamilySettings::Instance().UnlockLevel; }
    bool IsUnlocked() const;
    std::vector<FamilyCharacterId> Characters() const;  // members with a treat for the player come first
    const FamilyCharacterData* Find(FamilyCharacterId id) const;  // null if there is no such member
    QuestState CurrentState(FamilyCharacterId id);  // also ends a quest or a break whose time is up
    int32_t CalculateBuyPrice(FamilyCharacterId id) const { return Find(id)->Settings()->StartReviveCost; }

    const QuestCurrentMilestoneSettings* CurrentMilestoneSettings() const;  // null if there is no milestone
    std::vector<Reward> GetCurrentRewards() const;                          // what is in the milestone's chest
    bool CanClaimMilestone() const;

    void UnlockFamily();
    void UnlockCharacter(FamilyCharacterId id);
    bool ClaimQuest(FamilyCharacterId id);                // returns whether there was a treat
    bool BuyTreat(FamilyCharacterId id, int64_t price);   // starts the next quest; returns false if there was no break
    std::vector<Reward> ClaimMilestone();  // opens the chest for sticky notes, and starts the next milestone

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void ScheduleNotifications() override;

private:
    FamilyCharacterData* FindData(FamilyCharacterId id) const;
    std::vector<FamilyCharacterData*> KnownCharacters() const;  // without members that the settings no longer contain
};
