#pragma once

#include "GameMechanics/Data/RewardType.h"

#include <array>

enum class PaymentReason : int32_t;
enum class RewardSource : int32_t;

// Who credits a reward (see CREDITS in Model/Rewards/RewardCredit.h).
enum class RewardFamily : uint8_t {
    Other,    // nobody: its own feature looks for it
    Balance,  // a number in the wallet, or the free use of what it counts
    Booster,
    PowerUp,
    Bonus,  // a factor or extra cards for some time
    Badge,  // its amount is the badge's id
    Album,
    Bundle,  // comes apart into `parts`
    Chest    // opens into what the settings say
};

// What one is worth in coins; of timed kinds, a minute.
enum class RewardWorth : uint8_t { Nothing, Coin, Wildcard, ExtraCard, Undo, Item, Stash };

// The cell in which a screen shows it (see View/Rewards/RewardRenderer.h).
enum class RewardCell : uint8_t { None, Coins, CoinsPack, Amount, Time, Chest, Badge, Pieces, Picture };

// Where it goes at "Collect".
enum class RewardFlight : uint8_t { Nowhere, Coins, SkipIts, Lives, PlayButton };

// Everything there is to say about a kind of reward: its row in RewardKind.cpp. A kind without a row doesn't compile.
struct RewardKind {
    RewardFamily family = RewardFamily::Other;
    bool isTimed = false;                    // lasts for some minutes; its amount is a factor or means nothing
    bool hasFactor = false;                  // a timed one whose amount is shown
    bool keepsFactor = false;                // and never adds up
    RewardType prolongs = RewardType::None;  // what is free while a timed one lasts
    RewardWorth worth = RewardWorth::Nothing;
    RewardSource bought{};                     // how analytics calls buying it in a level
    PaymentReason missed{};                    // and a purchase for real money, because there were no coins for it
    std::array<RewardType, 3> parts{};         // of a bundle
    const char* picture = "";                  // its sprite; of coins the amount decides
    RewardCell cell = RewardCell::None;        // none: it is never shown as a gift
    RewardFlight flight = RewardFlight::Nowhere;
    const char* name = "";                     // the term, where players know one

    static RewardKind Of(RewardType type);
};

inline bool IsTimedReward(RewardType type) { return RewardKind::Of(type).isTimed; }
inline bool IsBooster(RewardType type) { return RewardKind::Of(type).family == RewardFamily::Booster; }
inline bool IsPowerUp(RewardType type) { return RewardKind::Of(type).family == RewardFamily::PowerUp; }
inline bool IsMultiplier(RewardType type) { return RewardKind::Of(type).keepsFactor; }
inline bool IsChest(RewardType type) { return RewardKind::Of(type).family == RewardFamily::Chest; }
