#include "Players/NextLevel.h"

#include "Features/MomsGift/MomsGiftModel.h"
#include "Model/Level/LevelModel.h"
#include "Model/Level/PlayerLevelContext.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Levels/LevelSettingsLoader.h"

std::vector<PowerUpLevelInfo> NextLevel::TakePowerUps() {
    std::vector<PowerUpLevelInfo> powerUps;
    for (auto& item : WalletModel::Instance().Wallet().PowerUpsWallet.PowerUps) {
        bool isUsable = item.Amount > 0 && !item.IsLocked();
        if (!isUsable)
            continue;
        Reward minusOne{item.RewardType, -1, 0, {}};
        minusOne.Assign(RewardSource::InLevel);  // takes it out of the wallet
        powerUps.push_back({.RewardType = item.RewardType, .ReturnIfUnused = true});
    }
    return powerUps;
}

// Lets a simulated player play the next level, without a screen.
LevelEndResultState NextLevel::Play(FreeRandom& random) const {
    auto& level = LevelModel::Instance();
    level.StartLevel(ProgressionModel::Instance().NexLevel(), MomsGiftModel::Instance().GetStartingData(), /*resetRiggedCards=*/false,
                     /*bonusDeckCards=*/0, powerUps, /*powerUpBonusReward=*/std::nullopt);
    pass();  // the caller lets some time pass, as on the screen between the start of a level and the first move

    auto settings = LevelSettingsLoader::Load(level.LevelJourneySettings.InternalLevel);
    auto config = level.CreateLevelConfig(settings.CloneInput(), settings.LastResimulatedTimestamp);  // the time is only for analytics
    PlayerLevelContext context;
    SolitaireEngine engine(context, FreeRandom(random.Next()));
    auto result = play(engine, config);

    engine.OnLevelFinished(result);
    level.FinishLevel(result, engine);
    UserStateModel::Instance().OnLevelFinished(*level.LevelFinishedArgs);
    return result;
}
