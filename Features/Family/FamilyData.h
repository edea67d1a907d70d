#pragma once

#include "Settings/Economy/FamilySettings.h"
#include "Utility/RecordTypes.h"

#include <optional>

// A quest that a family member gives the player for the next levels, and the treat that the player gets for it. After each quest there
// is a break ("reroll" in code).
struct QuestData {
    ::QuestType QuestType{};
    int32_t Progress = 0, Target = 0;
    int64_t ExpirationTimestamp = 0;  // end of the quest; during a break, the time at which the break began
    int64_t RerollTimestamp = 0;      // end of the break; 0 if there was none yet
    ::Reward Reward;
    RECORD(QuestData, QuestType, Progress, Target, ExpirationTimestamp, RerollTimestamp, Reward)

    bool InReroll() const;
    bool IsCompleted() const { return Progress >= Target; }
    void StartReroll();
    std::string LocalizedTitle() const;
};

struct FamilyCharacterData {
    FamilyCharacterId CharacterId{};
    bool IsUnlocked = false;
    int64_t LastClaimTimestamp = 0;
    std::optional<::QuestData> QuestData;
    RECORD(FamilyCharacterData, CharacterId, IsUnlocked, LastClaimTimestamp, QuestData)

    // Returns null for a family member that the settings no longer contain. Don't call the functions below for such a member.
    const FamilyCharacterSettings* Settings() const { return FamilySettings::Instance().GetSettingsByCharacterId(CharacterId); }
    bool HasReachedUnlockLevel() const;
    bool CanUnlock() const { return !IsUnlocked && HasReachedUnlockLevel(); }
    bool CanClaim() const { return IsUnlocked && QuestData && QuestData->IsCompleted() && !QuestData->InReroll(); }

    // Ends a quest whose time is up, and a break that is over. Returns whether anything has changed.
    bool CheckQuests();
    void StartNewQuest();

private:
    bool UpdateQuest();
};

// The current milestone. The player gets sticky notes for quests. They fill a bar on the screen, and then open a chest.
struct QuestCurrentMilestoneSettings {
    bool Initialized = false;
    int32_t Target = 0, RewardId = 0;
    int64_t StartTimestamp = 0;
    RECORD(QuestCurrentMilestoneSettings, Initialized, Target, RewardId, StartTimestamp)
};

struct FamilyData {
    std::vector<FamilyCharacterData> Characters;
    std::optional<QuestCurrentMilestoneSettings> QuestMilestone;
    RECORD(FamilyData, Characters, QuestMilestone)

    bool HasMilestone() const;  // false if there is none, or if the settings no longer contain its chest
    void StartNewMilestone();
};
