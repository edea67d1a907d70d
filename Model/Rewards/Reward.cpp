#include "Records/Rewards/Reward.h"

#include "Model/Bonus/BonusModels.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/ChestSettings.h"

void Reward::Assign(RewardSource rewardSource) {
    using enum ::RewardType;
    auto& wallet = WalletModel::Instance();
    auto assignAll = [&](std::initializer_list<::RewardType> types, int32_t amount, int32_t duration) {
        for (auto type : types)
            Reward{type, amount, duration, {}}.Assign(rewardSource);
    };
    auto addTo = [&](BasicWallet& event) {
        event.Add(Amount);
        wallet.SaveState();
    };
    switch (RewardType) {
    case Coins: wallet.AddCoins(Amount, rewardSource, false); break;
    case Wildcard: wallet.AddWildCard(Amount); break;
    case ExtraCard: wallet.AddExtraMoves(Amount); break;
    case Lives: wallet.AddLives(Amount); break;
    case LivesUnlimited: wallet.AddUnlimitedLives(Duration); break;
    case CardTreasuryMultiplier:
    case RewardsMultiplier:
    case StartLevelExtraCard: BonusRewardsModel::Instance().AssignBonusReward(*this); break;
    case Undo: wallet.AddUndo(Amount); break;
    case UndoUnlimited: wallet.AddUndoUnlimited(Duration); break;
    case TrashCan:
    case HappyJoker:
    case Broom: wallet.AddBooster(RewardType, Amount); break;
    case WildcardUnlimited: wallet.AddWildcardUnlimited(Duration); break;
    case TrashCanUnlimited: wallet.AddBoosterUnlimited(TrashCan, Duration); break;
    case TransformUnlimited: wallet.AddBoosterUnlimited(HappyJoker, Duration); break;
    case BroomUnlimited: wallet.AddBoosterUnlimited(Broom, Duration); break;
    case LuckyGuessClover: addTo(wallet.Wallet().LuckyGuessWallet); break;
    case BlackJackCurrency: addTo(wallet.Wallet().BlackJackWallet); break;
    case SkipIt: wallet.AddSkipIts(Amount); break;
    case StickyNotes: wallet.AddStickyNotes(Amount); break;
    case Gloves: addTo(wallet.Wallet().HiddenGardenWallet); break;
    case RainbowJar: addTo(wallet.Wallet().HappyMealWallet); break;
    case BalloonPowerUp:
    case MagnetPowerUp:
    case PerfectFit:
    case ZeppelinPowerUp: wallet.AddPowerUp(RewardType, Amount); break;
    case BalloonPowerUpUnlimited: wallet.AddPowerUpDurable(BalloonPowerUp, Duration); break;
    case MagnetPowerUpUnlimited: wallet.AddPowerUpDurable(MagnetPowerUp, Duration); break;
    case PerfectFitUnlimited: wallet.AddPowerUpDurable(PerfectFit, Duration); break;
    case ZeppelinPowerUpUnlimited: wallet.AddPowerUpDurable(ZeppelinPowerUp, Duration); break;
    case PowerUpTimedBundle: assignAll({MagnetPowerUpUnlimited, BalloonPowerUpUnlimited, ZeppelinPowerUpUnlimited}, 0, Duration); break;
    case PowerUpPack: assignAll({MagnetPowerUp, BalloonPowerUp, ZeppelinPowerUp}, Amount, 0); break;
    case CoinsPack: FromCoins(Amount).Assign(rewardSource); break;
    case UserBadge: UserModel::Instance().UnlockBadge(Amount); break;
    case Stars: wallet.AddStars(Amount); break;
    default: break;
    }
    CurrencyAnalyticsUtil::TrackCurrencyChange(*this, rewardSource);
    if (IsChest(RewardType))
        for (auto reward : ChestSettings::Instance().GetRewardsForChest(RewardType))
            reward.Assign(rewardSource);
}
