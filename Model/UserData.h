#pragma once

#include "Model/Collection/PuzzleCollectionState.h"
#include "Model/Daily/DailyRecords.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/Rewards/BonusRecords.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/User/UserInfo.h"
#include "Model/Wallet/WalletData.h"

// The whole state of a player: one record, saved as one text. Each member belongs to a model; the order is that of the
// text, so a new member has its place. What may be missing is made by its model.
struct UserData {
    ::WalletData WalletData;
    ::ActiveBonusRewards ActiveBonusRewards;
    ::ProgressionData ProgressionData;
    ::MomsGiftData MomsGiftData;
    std::vector<TutorialStep> TutorialSteps;  // still to come
    ::UserInfo UserInfo;
    TutorialDefinition TutorialInfo;
    ::DailyBonus DailyBonus;
    std::optional<::SuperCopterState> SuperCopterState;
    ::DailyCoinsState DailyCoinsState;
    std::optional<PuzzleCollectionState> currentPuzzleCollectionState;
    RECORD(UserData, WalletData, ActiveBonusRewards, ProgressionData, MomsGiftData, TutorialSteps, UserInfo, TutorialInfo, DailyBonus,
           SuperCopterState, DailyCoinsState, currentPuzzleCollectionState)

    int32_t UserJourneyLevel() const { return ProgressionData.wonLevel; }
};
