#pragma once

#include "Settings/Economy/FamilySettings.h"
#include "Utility/RecordTypes.h"

#include <optional>

// What somebody wishes for, and the treat for whoever manages it in time. Then comes a rest.
struct QuestData {
    ::QuestType QuestType{};
    int32_t Progress = 0, Target = 0;
    int64_t ExpirationTimestamp = 0;  // during a rest: when that began
    int64_t RerollTimestamp = 0;      // the end of the rest; 0: there was none yet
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

    // Null for somebody who isn't part of the family any more. All else is asked only of those who are.
    const FamilyCharacterSettings* Settings() const { return FamilySettings::Instance().GetSettingsByCharacterId(CharacterId); }
    bool HasReachedUnlockLevel() const;
    bool CanUnlock() const { return !IsUnlocked && HasReachedUnlockLevel(); }
    bool CanClaim() const { return IsUnlocked && QuestData && QuestData->IsCompleted() && !QuestData->InReroll(); }

    // Ends a wish whose time is up, and a rest that is over. Whether anything has changed.
    bool CheckQuests();
    void StartNewQuest();

private:
    bool TakeNextQuest();
};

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

    bool HasMilestone() const;  // one with a bar and a chest
    void StartNewMilestone();
};
