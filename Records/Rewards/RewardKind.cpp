#include "Records/Rewards/RewardKind.h"

#include "GameMechanics/Data/RewardType.h"
#include "Records/Payments/PaymentReason.h"
#include "Records/Rewards/RewardSource.h"

#pragma clang diagnostic error "-Wswitch"

namespace {
using enum RewardFamily;
using Worth = RewardWorth;
using Reason = PaymentReason;
using Cell = RewardCell;
using Flight = RewardFlight;

constexpr RewardKind ChestWith(const char* sprite) { return {.family = Chest, .picture = sprite, .cell = Cell::Chest}; }

// Rewards that help in a level. Counted() is for a number of pieces, Unlimited() for free use during some time. Both have the same sprite
// and fly to the Play button.
constexpr RewardKind Counted(RewardFamily family, Worth worth, const char* picture) {
    return {.family = family, .worth = worth, .picture = picture, .cell = Cell::Amount, .flight = Flight::PlayButton};
}
constexpr RewardKind Unlimited(RewardFamily family, RewardType prolongs, Worth worth, const char* picture) {
    return {.family = family,
            .isTimed = true,
            .prolongs = prolongs,
            .worth = worth,
            .picture = picture,
            .cell = Cell::Time,
            .flight = Flight::PlayButton};
}

// Adds the data for rewards that players can buy one by one, in a level or before it.
constexpr RewardKind Sold(RewardKind kind, RewardSource bought, Reason missed, const char* name) {
    kind.bought = bought;
    kind.missed = missed;
    kind.name = name;
    return kind;
}
}  // namespace

// Describes each kind of reward. RewardKind.h explains the properties. The two that are easily confused: `hasFactor` shows the factor of a
// bonus on the screen, such as "x2", and `keepsFactor` prevents that two such bonuses add up to "x4".
//
// The worth says where the value in coins comes from. Worth::Stash is a value in the settings, for items that aren't sold, and a reward
// with Worth::Nothing has no value. All others, such as Worth::Wildcard, are the price for which players can buy the item.
RewardKind RewardKind::Of(RewardType type) {
    using T = RewardType;
    using Source = RewardSource;
    switch (type) {
    case T::None: return {};
    case T::Coins: return {.family = Balance, .worth = Worth::Coin, .cell = Cell::Coins, .flight = Flight::Coins};
    case T::Wildcard: return Counted(Balance, Worth::Wildcard, "wildcard");
    case T::WildcardUnlimited: return Unlimited(Balance, T::Wildcard, Worth::Nothing, "wildcard");
    case T::ExtraCard: return Counted(Balance, Worth::ExtraCard, "reward_extra_card");
    case T::Undo: return Counted(Balance, Worth::Undo, "reward_undo");
    case T::UndoUnlimited: return Unlimited(Balance, T::Undo, Worth::Stash, "reward_undo");
    case T::Lives: return {.family = Balance, .picture = "life"};
    case T::LivesUnlimited:
        return {.family = Balance,
                .isTimed = true,
                .prolongs = T::Lives,
                .worth = Worth::Stash,
                .picture = "Heart_unlimited",
                .cell = Cell::Time,
                .flight = Flight::Lives};
    case T::SkipIt:
        return {.family = Balance, .worth = Worth::Stash, .picture = "skip_it_pack_1", .cell = Cell::Amount, .flight = Flight::SkipIts};
    case T::StickyNotes: return {.family = Balance, .picture = "reward_sticky_notes", .cell = Cell::Amount};
    case T::Stars: return {.family = Balance, .picture = "star"};
    case T::LuckyGuessClover: return {.family = Balance, .picture = "lucky_guess_clover", .cell = Cell::Amount};
    case T::BlackJackCurrency: return {.family = Balance, .picture = "black_jack_chips", .cell = Cell::Amount};
    case T::Gloves: return {.family = Balance, .picture = "hidden_garden_point"};
    case T::RainbowJar: return {.family = Balance, .picture = "jar_currency"};

    case T::TrashCan:
        return Sold(Counted(Booster, Worth::Item, "deck_card_54"), Source::BuyTrashCan, Reason::InLevelTrashCan, "Boosters/booster_54");
    case T::HappyJoker:
        return Sold(Counted(Booster, Worth::Item, "deck_card_55"), Source::BuyHappyJoker, Reason::InLevelHappyJoker, "Boosters/booster_55");
    case T::Broom:
        return Sold(Counted(Booster, Worth::Item, "deck_card_56"), Source::BuyBroom, Reason::InLevelBroom, "Boosters/booster_56");
    case T::TrashCanUnlimited: return Unlimited(Booster, T::TrashCan, Worth::Nothing, "deck_card_54");
    case T::TransformUnlimited: return Unlimited(Booster, T::HappyJoker, Worth::Nothing, "deck_card_55");
    case T::BroomUnlimited: return Unlimited(Booster, T::Broom, Worth::Nothing, "deck_card_56");

    case T::BalloonPowerUp:
        return Sold(Counted(PowerUp, Worth::Item, "deck_card_78"), Source::BuyBalloonPowerUp, Reason::BalloonPack,
                    "PowerUp/power_up_78_name");
    case T::MagnetPowerUp:
        return Sold(Counted(PowerUp, Worth::Item, "deck_card_79"), Source::BuyMagnetPowerUp, Reason::MagnetPack,
                    "PowerUp/power_up_79_name");
    case T::ZeppelinPowerUp:
        return Sold(Counted(PowerUp, Worth::Item, "deck_card_84"), Source::BuyZeppelinPowerUp, Reason::ZeppelinPack,
                    "PowerUp/power_up_84_name");
    case T::PerfectFit:
        return Sold({.family = PowerUp, .picture = "reward_perfect_fit", .cell = Cell::Amount}, Source::BuyPerfectFitPowerUp,
                    Reason::PerfectFitPack, "PowerUp/power_up_80_name");
    case T::BalloonPowerUpUnlimited: return Unlimited(PowerUp, T::BalloonPowerUp, Worth::Stash, "deck_card_78");
    case T::MagnetPowerUpUnlimited: return Unlimited(PowerUp, T::MagnetPowerUp, Worth::Stash, "deck_card_79");
    case T::ZeppelinPowerUpUnlimited: return Unlimited(PowerUp, T::ZeppelinPowerUp, Worth::Stash, "deck_card_84");
    case T::PerfectFitUnlimited:
        return {.family = PowerUp, .isTimed = true, .prolongs = T::PerfectFit, .picture = "reward_perfect_fit", .cell = Cell::Time};

    case T::CardTreasuryMultiplier:
        return {.family = Bonus, .isTimed = true, .hasFactor = true, .picture = "reward_treasury_multiplier", .cell = Cell::Time};
    case T::RewardsMultiplier:
    case T::StartLevelExtraCard:
        return {.family = Bonus,
                .isTimed = true,
                .hasFactor = true,
                .keepsFactor = true,
                .worth = Worth::Stash,
                .picture = type == T::RewardsMultiplier ? "reward_multiplier" : "reward_start_card",
                .cell = Cell::Time};

    case T::PowerUpTimedBundle:
        return {.family = Bundle,
                .isTimed = true,
                .parts = {T::MagnetPowerUpUnlimited, T::BalloonPowerUpUnlimited, T::ZeppelinPowerUpUnlimited},
                .picture = "reward_power_up_pack",
                .cell = Cell::Time};
    case T::PowerUpPack:
        return {.family = Bundle,
                .parts = {T::MagnetPowerUp, T::BalloonPowerUp, T::ZeppelinPowerUp},
                .picture = "reward_power_up_pack",
                .cell = Cell::Amount};
    case T::CoinsPack: return {.family = Bundle, .parts = {T::Coins}, .cell = Cell::CoinsPack, .flight = Flight::Coins};

    // The badge's id is appended to this name.
    case T::UserBadge: return {.family = Badge, .picture = "user_badge_", .cell = Cell::Badge};
    case T::CollectionPiece: return {.family = Album, .picture = "collection_pack_common", .cell = Cell::Pieces};
    case T::CollectionNewPiece: return {.family = Album, .picture = "collection_puzzle_new", .cell = Cell::Pieces};
    case T::CollectionShard: return {.family = Album, .picture = "collection_shard"};

    case T::BattlePassInitial: return {.picture = "reward_season_pass", .cell = Cell::Picture};
    case T::Propeller: return {.picture = "streak_reward_propeller"};
    case T::LuckyDrawFail: return {.picture = "reward_nothing", .cell = Cell::Picture};
    case T::ExtraCardOrWildcardDeckCard: return {.picture = "streak_reward_random"};
    case T::RewardRoadTicket: return {.picture = "reward_road_ticket", .cell = Cell::Amount};
    case T::ChestLeaderboardGiftBox1: return {.picture = "gift_box_1"};
    case T::ChestLeaderboardGiftBox2: return {.picture = "gift_box_2"};
    case T::ChestLeaderboardGiftBox3: return {.picture = "gift_box_3"};
    case T::ChestCardsTreasury4: return {.picture = "cup_reward_1"};

    case T::SmallChest: return ChestWith("streak_cup_reward_3");
    case T::ChestSeasonPassFree1:
    case T::ChestSeasonPassFree2:
    case T::ChestSeasonPassFree3:
    case T::ChestSeasonPassFree4:
    case T::ChestSeasonPassFree5:
    case T::ChestSeasonPassFree6:
    case T::ChestSeasonPassCollectionFree1:
    case T::ChestSeasonPassCollectionFree2:
    case T::ChestSeasonPassCollectionFree3:
    case T::ChestSeasonPassCollectionFree4:
    case T::ChestSeasonPassCollectionFree5:
    case T::ChestSeasonPassCollectionFree6: return ChestWith("battle_pass_suitcase_1");
    case T::ChestSeasonPassPremium1:
    case T::ChestSeasonPassPremium2:
    case T::ChestSeasonPassCollectionPremium1:
    case T::ChestSeasonPassCollectionPremium2: return ChestWith("battle_pass_suitcase_2");
    case T::ChestSeasonPassPremium3:
    case T::ChestSeasonPassPremium4:
    case T::ChestSeasonPassCollectionPremium3:
    case T::ChestSeasonPassCollectionPremium4: return ChestWith("battle_pass_suitcase_3");
    case T::ChestSeasonPassPremium5:
    case T::ChestSeasonPassPremium6:
    case T::ChestSeasonPassCollectionPremium5:
    case T::ChestSeasonPassCollectionPremium6: return ChestWith("battle_pass_suitcase_4");
    case T::ChestCardsTreasury1: return ChestWith("cup_reward_3");
    case T::ChestCardsTreasury2: return ChestWith("cup_reward_2");
    case T::ChestCardsTreasury3: return ChestWith("cup_reward_1");
    case T::ChestEndlessTreasureLevel3:
    case T::ChestEndlessTreasureLevel7: return ChestWith("streak_cup_reward_4");
    case T::ChestEndlessTreasureLevel10:
    case T::ChestEndlessTreasureLevel13:
    case T::ChestEndlessTreasureLevel16:
    case T::ChestEndlessTreasureLevel19: return ChestWith("streak_cup_reward_3");
    case T::ChestEndlessTreasureLevel22:
    case T::ChestEndlessTreasureLevel23:
    case T::ChestEndlessTreasureLevel25:
    case T::ChestEndlessTreasureLevel26:
    case T::ChestEndlessTreasureLevel27:
    case T::ChestEndlessTreasureLevel28: return ChestWith("streak_cup_reward_2");
    case T::ChestEndlessTreasureLevel29:
    case T::ChestEndlessTreasureLevel30:
    case T::ChestEndlessTreasureLevel31:
    case T::ChestEndlessTreasureLevel32:
    case T::ChestEndlessTreasureLevel33: return ChestWith("streak_cup_reward_1");
    }
    return {};  // an invalid number, for example from the server
}
