#include "Records/Rewards/RewardKind.h"

#pragma clang diagnostic error "-Wswitch"

namespace {
using enum RewardFamily;
using Worth = RewardWorth;
using Reason = PaymentReason;

constexpr RewardKind ChestWith(const char* sprite) { return {.family = Chest, .sprite = sprite}; }
constexpr RewardKind TimedBooster(RewardType booster) { return {.family = Booster, .isTimed = true, .prolongs = booster}; }
constexpr RewardKind TimedPowerUp(RewardType powerUp, Worth worth) {
    return {.family = PowerUp, .isTimed = true, .prolongs = powerUp, .worth = worth};
}
}  // namespace

RewardKind RewardKind::Of(RewardType type) {
    using T = RewardType;
    using Source = RewardSource;
    switch (type) {
    case T::None: return {};
    case T::Coins: return {.family = Balance, .worth = Worth::Coin};
    case T::Wildcard: return {.family = Balance, .worth = Worth::Wildcard};
    case T::WildcardUnlimited: return {.family = Balance, .isTimed = true, .prolongs = T::Wildcard};
    case T::ExtraCard: return {.family = Balance, .worth = Worth::ExtraCard};
    case T::Lives: return {.family = Balance};
    case T::LivesUnlimited: return {.family = Balance, .isTimed = true, .prolongs = T::Lives, .worth = Worth::Stash};
    case T::Undo: return {.family = Balance, .worth = Worth::Undo};
    case T::UndoUnlimited: return {.family = Balance, .isTimed = true, .prolongs = T::Undo, .worth = Worth::Stash};
    case T::SkipIt: return {.family = Balance, .worth = Worth::Stash};
    case T::StickyNotes:
    case T::Stars:
    case T::LuckyGuessClover:
    case T::BlackJackCurrency:
    case T::Gloves:
    case T::RainbowJar: return {.family = Balance};

    case T::TrashCan: return {.family = Booster, .worth = Worth::Item, .bought = Source::BuyTrashCan, .missed = Reason::InLevelTrashCan};
    case T::HappyJoker:
        return {.family = Booster, .worth = Worth::Item, .bought = Source::BuyHappyJoker, .missed = Reason::InLevelHappyJoker};
    case T::Broom: return {.family = Booster, .worth = Worth::Item, .bought = Source::BuyBroom, .missed = Reason::InLevelBroom};
    case T::TrashCanUnlimited: return TimedBooster(T::TrashCan);
    case T::TransformUnlimited: return TimedBooster(T::HappyJoker);
    case T::BroomUnlimited: return TimedBooster(T::Broom);

    case T::BalloonPowerUp:
        return {.family = PowerUp, .worth = Worth::Item, .bought = Source::BuyBalloonPowerUp, .missed = Reason::BalloonPack};
    case T::MagnetPowerUp:
        return {.family = PowerUp, .worth = Worth::Item, .bought = Source::BuyMagnetPowerUp, .missed = Reason::MagnetPack};
    case T::PerfectFit: return {.family = PowerUp, .bought = Source::BuyPerfectFitPowerUp, .missed = Reason::PerfectFitPack};
    case T::ZeppelinPowerUp:
        return {.family = PowerUp, .worth = Worth::Item, .bought = Source::BuyZeppelinPowerUp, .missed = Reason::ZeppelinPack};
    case T::BalloonPowerUpUnlimited: return TimedPowerUp(T::BalloonPowerUp, Worth::Stash);
    case T::MagnetPowerUpUnlimited: return TimedPowerUp(T::MagnetPowerUp, Worth::Stash);
    case T::PerfectFitUnlimited: return TimedPowerUp(T::PerfectFit, Worth::Nothing);
    case T::ZeppelinPowerUpUnlimited: return TimedPowerUp(T::ZeppelinPowerUp, Worth::Stash);

    case T::CardTreasuryMultiplier: return {.family = Bonus, .isTimed = true, .hasFactor = true};
    case T::RewardsMultiplier:
    case T::StartLevelExtraCard: return {.family = Bonus, .isTimed = true, .hasFactor = true, .keepsFactor = true, .worth = Worth::Stash};

    case T::PowerUpTimedBundle:
        return {.family = Bundle,
                .isTimed = true,
                .parts = {T::MagnetPowerUpUnlimited, T::BalloonPowerUpUnlimited, T::ZeppelinPowerUpUnlimited}};
    case T::PowerUpPack: return {.family = Bundle, .parts = {T::MagnetPowerUp, T::BalloonPowerUp, T::ZeppelinPowerUp}};
    case T::CoinsPack: return {.family = Bundle, .parts = {T::Coins}};

    case T::UserBadge: return {.family = Badge};
    case T::CollectionPiece:
    case T::CollectionNewPiece:
    case T::CollectionShard: return {.family = Album};

    case T::BattlePassInitial:
    case T::Propeller:
    case T::LuckyDrawFail:
    case T::ExtraCardOrWildcardDeckCard:
    case T::RewardRoadTicket:
    case T::ChestLeaderboardGiftBox1:
    case T::ChestLeaderboardGiftBox2:
    case T::ChestLeaderboardGiftBox3: return {};
    case T::ChestCardsTreasury4: return {.sprite = "cup_reward_1"};

    case T::SmallChest: return {.family = Chest};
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
    return {};  // a number from outside that is no kind
}
