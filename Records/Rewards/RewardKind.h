#pragma once

#include <array>
#include <cstdint>

enum class PaymentReason : int32_t;
enum class RewardSource : int32_t;
enum class RewardType : int32_t;

// Groups of rewards. A model registers for each group that it credits (see REWARD_HANDLER in Model/Rewards/RewardHandler.h).
enum class RewardFamily : uint8_t {
    Other,    // not credited by a model, but handled by the feature that gives the reward
    Balance,  // something that the wallet counts, such as coins or lives, or its free use for some time
    Booster,
    PowerUp,
    Bonus,  // a multiplier or extra cards for some time
    Badge,  // Amount is the badge's id
    Album,
    Bundle,  // replaced by its `parts`
    Chest    // contains the rewards that ChestSettings lists for it
};

// How the value in coins is calculated: for one piece, or for one minute of timed kinds (see EconomySettings::GetValueInCost).
enum class RewardWorth : uint8_t { Nothing, Coin, Wildcard, ExtraCard, Undo, Item, Stash };

// The cell that shows the reward on a screen (see View/Rewards/RewardRenderer.h).
enum class RewardCell : uint8_t { None, Coins, CoinsPack, Amount, Time, Chest, Badge, Pieces, Picture };

// Where the reward flies when the player taps "Collect".
enum class RewardFlight : uint8_t { Nowhere, Coins, SkipIts, Lives, PlayButton };

// All properties of a kind of reward. They are defined in RewardKind.cpp. A kind without an entry there doesn't compile.
struct RewardKind {
    RewardFamily family = RewardFamily::Other;
    bool isTimed = false;                    // lasts for some minutes; its Amount is a factor or unused
    bool hasFactor = false;                  // a timed kind whose Amount is shown
    bool keepsFactor = false;                // Amount isn't added up when rewards are merged
    RewardType prolongs{};                   // the kind of item that is free while this reward lasts
    RewardWorth worth = RewardWorth::Nothing;
    RewardSource bought{};               // source for analytics when the player buys it in a level
    PaymentReason missed{};              // reason for analytics when the player lacks the coins for it and pays with real money
    std::array<RewardType, 3> parts{};   // the contents of a bundle
    const char* picture = "";            // name of the sprite; for coins it depends on the amount
    RewardCell cell = RewardCell::None;  // None if it is never shown as a gift
    RewardFlight flight = RewardFlight::Nowhere;
    const char* name = "";  // key of its name in assets/Words; empty if players never see the name

    static RewardKind Of(RewardType type);
};

inline bool IsTimedReward(RewardType type) { return RewardKind::Of(type).isTimed; }
inline bool IsBooster(RewardType type) { return RewardKind::Of(type).family == RewardFamily::Booster; }
inline bool IsPowerUp(RewardType type) { return RewardKind::Of(type).family == RewardFamily::PowerUp; }
inline bool IsMultiplier(RewardType type) { return RewardKind::Of(type).keepsFactor; }
inline bool IsChest(RewardType type) { return RewardKind::Of(type).family == RewardFamily::Chest; }
