#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

// Saves contain the numbers: never change one.
ENUM(FamilyCharacterId, int32_t, Tansy = 0, John = 1, Grandma = 2, Reri = 3, Grandpa = 4, Redeze = 5)

// The kinds of quests that family members give the player. Features/Family/FamilyQuests.cpp defines what counts for each.
// Saves and the keys of texts contain the numbers: never change one.
ENUM(QuestType, int32_t, WinXLevels = 0, WinXLevelsFirstTry = 1, UseExtraCards = 2, UseWildcards = 3, UseTrashCan = 4, UseBroom = 5,
     UseHappyJoker = 6, UseUndo = 7, SpawnChoppers = 8, SpawnJokers = 9, CompleteStreaks = 10, PlayClubs = 11, PlaySpades = 12,
     PlayHearts = 13, PlayDiamonds = 14, PlayRedCards = 15, PlayBlackCards = 16, RemoveJelly = 17, RemoveIce = 18, RemoveBox = 19,
     RemoveCounter = 20, SaveDeckCards = 21, SpawnWildcards = 22)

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
