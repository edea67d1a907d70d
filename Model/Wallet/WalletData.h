#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Model/User/User.h"

// What the player owns, as saved. Times are milliseconds since 1970.

struct CoinWallet {
    int64_t Amount = 0;
    RECORD(CoinWallet, Amount)
};

struct LifeWallet {
    int64_t Amount = 0;
    int64_t NextLivesTimestamp = 0;  // past while lives are full
    int64_t UnlimitedLivesTimestamp = 0;
    RECORD(LifeWallet, Amount, NextLivesTimestamp, UnlimitedLivesTimestamp)
};

struct StarsWallet {
    int64_t Amount = 0;
    RECORD(StarsWallet, Amount)
};

struct ExtraMovesWallet {
    int64_t Amount = 0;
    RECORD(ExtraMovesWallet, Amount)
};

struct UndoWallet {
    int64_t Amount = 0, UnlimitedUndoTimestamp = 0;
    RECORD(UndoWallet, Amount, UnlimitedUndoTimestamp)
};

struct WildcardWallet {
    int64_t Amount = 0, UnlimitedTimestamp = 0;
    RECORD(WildcardWallet, Amount, UnlimitedTimestamp)
};

// A life from a guild mate, not yet taken.
struct FreeLife {
    int64_t id = 0;
    User fromUser;
    RECORD(FreeLife, id, fromUser)
};

struct BoosterItem {
    ::RewardType RewardType = ::RewardType::None;
    int32_t Amount = 0;
    int64_t UnlimitedTimestamp = 0;
    RECORD(BoosterItem, RewardType, Amount, UnlimitedTimestamp)
};

struct BoosterWallet {
    std::vector<BoosterItem> Boosters;
    RECORD(BoosterWallet, Boosters)
};

struct PowerUpItem {
    ::RewardType RewardType = ::RewardType::None;
    int32_t Amount = 0;
    int64_t UnlimitedTimestamp = 0;
    RECORD(PowerUpItem, RewardType, Amount, UnlimitedTimestamp)
};

struct PowerUpsWallet {
    std::vector<PowerUpItem> PowerUps;
    RECORD(PowerUpsWallet, PowerUps)
};

struct BasicWallet {
    int32_t Amount = 0;
    RECORD(BasicWallet, Amount)
    void Add(int32_t amount) { Amount += amount; }
    void Reset() { Amount = 0; }
};

struct VideoAdPlacementWallet {
    int32_t NumberOfTries = 0;
    bool InitialUsed = false;
    int64_t LastUsedTimestamp = 0;
    RECORD(VideoAdPlacementWallet, NumberOfTries, InitialUsed, LastUsedTimestamp)
};

struct VideoAdsWallet {
    VideoAdPlacementWallet PlayLevel, ExtraCard, ExtraCoin, RandomPowerUp;
    int32_t SkipItAmount = 0;
    RECORD(VideoAdsWallet, PlayLevel, ExtraCard, ExtraCoin, RandomPowerUp, SkipItAmount)
};

struct QuestWallet {
    int32_t StickyNotes = 0;
    RECORD(QuestWallet, StickyNotes)
};

struct WalletData {
    static constexpr int32_t RegistrationStateInvalid = 1;    // the starting wallet is still to be given
    static constexpr int32_t RegistrationStateCompleted = 2;

    CoinWallet Coins;
    LifeWallet Lives;
    StarsWallet Stars;
    ExtraMovesWallet ExtraMoves;
    ::UndoWallet UndoWallet;
    ::WildcardWallet WildcardWallet;
    std::vector<FreeLife> FreeLives;
    double totalAmountSpent = 0, totalVideoAdsPaid = 0;  // dollars
    int32_t totalAdsWatched = 0;
    ::BoosterWallet BoosterWallet;
    ::PowerUpsWallet PowerUpsWallet;
    BasicWallet LuckyGuessWallet;
    ::VideoAdsWallet VideoAdsWallet;
    BasicWallet BlackJackWallet, HiddenGardenWallet;
    ::QuestWallet QuestWallet;
    BasicWallet HappyMealWallet;
    int32_t totalSkipsSpent = 0;
    int32_t registrationState = RegistrationStateCompleted;
    RECORD(WalletData, Coins, Lives, Stars, ExtraMoves, UndoWallet, WildcardWallet, FreeLives, totalAmountSpent, totalVideoAdsPaid, totalAdsWatched,
           BoosterWallet, PowerUpsWallet, LuckyGuessWallet, VideoAdsWallet, BlackJackWallet, HiddenGardenWallet, QuestWallet, HappyMealWallet,
           totalSkipsSpent, registrationState)
};
