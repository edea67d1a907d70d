#pragma once

#include "Model/UserData.h"

// The parts of the player's document, in the order in which they are saved. The names are saved, too: don't rename a part.
enum class UserDataOrder {
    WalletData,
    CardMastery,
    ActiveBonusRewards,
    ProgressionData,
    GuildsData,
    BattlePass,
    ShopData,
    MomsGiftData,
    CardTreasuryOffer,
    TutorialSteps,
    UserInfo,
    LuckyMailInfo,
    TutorialInfo,
    DailyBonus,
    LuckyGuessState,
    FamilyData,
    BlackJackState,
    HiddenGardenState,
    SuperCopterState,
    Market,
    BalloonHuntState,
    HappyMealState,
    DailyCoinsState,
    OffersData,
    WalkingPathState,
    SpecialOffersData,
    RewardRoadState,
    currentPuzzleCollectionState,
    PiggyBankState,
    zoveduzAdivevState,
    RoomsData,
    Payments,
    ServerGifts,
    Competitions,
    KittyEvent,
    SaveInfo,
};

// Registers a part, at the end of its model's .cpp. The second argument is the name in UserDataOrder:
//
//     PART_OF_USER_DATA(MomsGiftData, MomsGiftData)
//
#define PART_OF_USER_DATA(Type, name) \
    static const bool isPartOfUserData##name = UserDataPart::Register(UserDataOrder::name, UserDataPart::Of<Type>(#name));
