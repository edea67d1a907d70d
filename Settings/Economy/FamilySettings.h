#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

ENUM(FamilyCharacterId, int32_t, Tansy, John, Grandma, Reri, Grandpa, Redeze)

// What somebody may wish for. What counts for it stands in Features/Family/FamilyQuests.cpp.
ENUM(QuestType, int32_t, WinXLevels, WinXLevelsFirstTry, UseExtraCards, UseWildcards, UseTrashCan, UseBroom, UseHappyJoker, UseUndo,
     SpawnChoppers, SpawnJokers, CompleteStreaks, PlayClubs, PlaySpades, PlayHearts, PlayDiamonds, PlayRedCards, PlayBlackCards,
     RemoveJelly, RemoveIce, RemoveBox, RemoveCounter, SaveDeckCards, SpawnWildcards)

struct FamilyCharacterSettings {
    FamilyCharacterId Id{};
    int32_t UnlockLevel = 0;      // won levels
    int32_t StartReviveCost = 0;  // coins that end a rest
    std::vector<QuestType> PossibleQuests;
    std::vector<Reward> PossibleQuestRewards;
    RECORD(FamilyCharacterSettings, Id, UnlockLevel, StartReviveCost, PossibleQuests, PossibleQuestRewards)

    std::string Name() const;
    static std::string KeyOf(FamilyCharacterId id);  // "grandma": in terms and names of pictures
};

struct QuestSettingsParameters {
    int32_t Amount = 0, DurationInHr = 0;
    RECORD(QuestSettingsParameters, Amount, DurationInHr)
};

struct QuestSettings {
    ::QuestType QuestType{};
    std::vector<QuestSettingsParameters> Parameters;
    int32_t RerollDuration = 24;  // hours of rest afterwards
    RECORD(QuestSettings, QuestType, Parameters, RerollDuration)
};

struct QuestMilestoneRewards {
    int32_t Id = 0;
    std::vector<Reward> Rewards;
    int32_t collectionPiece = 0;  // besides, while there is an album
    RECORD(QuestMilestoneRewards, Id, Rewards, collectionPiece)
};

// The bar of sticky notes for so many people, and the chests behind it.
struct QuestMilestones {
    int32_t UnlockCharacters = 0;
    std::vector<int32_t> PossibleTargets;
    std::vector<QuestMilestoneRewards> PossibleRewardsList;
    RECORD(QuestMilestones, UnlockCharacters, PossibleTargets, PossibleRewardsList)
};

struct FamilySettings : DataAssetSettings<FamilySettings> {
    int32_t UnlockLevel = 0;  // won levels
    std::vector<FamilyCharacterSettings> Characters;  // in the order in which they come
    std::vector<QuestSettings> Quests;
    std::vector<::QuestMilestones> QuestMilestones;
    RECORD(FamilySettings, UnlockLevel, Characters, Quests, QuestMilestones)

    // Null when there is none.
    const FamilyCharacterSettings* GetSettingsByCharacterId(FamilyCharacterId id) const;
    const QuestSettings* GetQuestSettings(QuestType type) const;
    const QuestMilestoneRewards* GetQuestMilestoneRewards(int32_t rewardId) const;

    std::string ValidateSettings() const;
};
