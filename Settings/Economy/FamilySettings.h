#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

ENUM(FamilyCharacterId, int32_t, Tansy, John, Grandma, Reri, Grandpa, Redeze)

// The kinds of quests that family members give the player. Features/Family/FamilyQuests.cpp defines what counts for each.
ENUM(QuestType, int32_t, WinXLevels, WinXLevelsFirstTry, UseExtraCards, UseWildcards, UseTrashCan, UseBroom, UseHappyJoker, UseUndo,
     SpawnChoppers, SpawnJokers, CompleteStreaks, PlayClubs, PlaySpades, PlayHearts, PlayDiamonds, PlayRedCards, PlayBlackCards,
     RemoveJelly, RemoveIce, RemoveBox, RemoveCounter, SaveDeckCards, SpawnWildcards)

struct FamilyCharacterSettings {
    FamilyCharacterId Id{};
    int32_t UnlockLevel = 0;      // number of won levels
    int32_t StartReviveCost = 0;  // price in coins for skipping the break between two quests
    std::vector<QuestType> PossibleQuests;
    std::vector<Reward> PossibleQuestRewards;
    RECORD(FamilyCharacterSettings, Id, UnlockLevel, StartReviveCost, PossibleQuests, PossibleQuestRewards)

    std::string Name() const;
    static std::string KeyOf(FamilyCharacterId id);  // such as "grandma"; part of text keys and sprite names
};

struct QuestSettingsParameters {
    int32_t Amount = 0, DurationInHr = 0;
    RECORD(QuestSettingsParameters, Amount, DurationInHr)
};

struct QuestSettings {
    ::QuestType QuestType{};
    std::vector<QuestSettingsParameters> Parameters;
    int32_t RerollDuration = 24;  // hours from the end of the quest until the next one
    RECORD(QuestSettings, QuestType, Parameters, RerollDuration)
};

struct QuestMilestoneRewards {
    int32_t Id = 0;
    std::vector<Reward> Rewards;
    int32_t collectionPiece = 0;  // number of album pieces that are added while there is an album
    RECORD(QuestMilestoneRewards, Id, Rewards, collectionPiece)
};

// The progress bar for a player who has unlocked UnlockCharacters family members, and the chests at its end.
struct QuestMilestones {
    int32_t UnlockCharacters = 0;
    std::vector<int32_t> PossibleTargets;
    std::vector<QuestMilestoneRewards> PossibleRewardsList;
    RECORD(QuestMilestones, UnlockCharacters, PossibleTargets, PossibleRewardsList)
};

struct FamilySettings : DataAssetSettings<FamilySettings> {
    int32_t UnlockLevel = 0;  // number of won levels
    std::vector<FamilyCharacterSettings> Characters;  // in the order in which they appear
    std::vector<QuestSettings> Quests;
    std::vector<::QuestMilestones> QuestMilestones;
    RECORD(FamilySettings, UnlockLevel, Characters, Quests, QuestMilestones)

    // These functions return null if there is no such entry.
    const FamilyCharacterSettings* GetSettingsByCharacterId(FamilyCharacterId id) const;
    const QuestSettings* GetQuestSettings(QuestType type) const;
    const QuestMilestoneRewards* GetQuestMilestoneRewards(int32_t rewardId) const;

    std::string ValidateSettings() const;
};
