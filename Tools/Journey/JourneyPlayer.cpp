#include "JourneyPlayer.h"

#include "Features/MomsGift/MomsGiftModel.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Model/Level/LevelModel.h"
#include "Model/Level/PlayerSurroundings.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Time/Millis.h"

bool JourneyPlayer::WaitForLife(JourneyDevice& device) {
    auto& wallet = WalletModel::Instance();
    if (wallet.Lives() > 0 || wallet.LivesUnlimited())
        return false;
    device.Wait(30 * Millis::Minute);
    return true;
}

LevelJourneySettings JourneyPlayer::Start() {
    auto journey = ProgressionModel::Instance().NexLevel();
    LevelModel::Instance().StartLevel(journey, MomsGiftModel::Instance().GetStartingData(), false, 0, TakePowerUps(), std::nullopt);
    return journey;
}

bool JourneyPlayer::PlayNextLevel(JourneyDevice& device) {
    device.Wait(3 * Millis::Minute);
    auto journey = Start();
    device.Frame();
    auto settings = LevelSettingsLoader::Load(journey.InternalLevel);
    auto config = LevelModel::Instance().CreateLevelConfig(settings.CloneInput(), settings.LastResimulatedTimestamp);
    config.LevelLiveEvents.CardMastery.IsEnabled = true;  // it takes part in every Favorite Color
    PlayerSurroundings surroundings;
    SolitaireEngine engine(surroundings, FreeRandom(_random.Next()));
    engine.Initialize(config);
    if (auto& goals = engine.Rule<LevelGoalsController>(); goals.Goals.empty())
        goals.Initialize();  // the family asks for them
    WinRateBotExecutor bot(engine, WinRateBotType::Thinking);
    bot.slipsEvery = _slipsEvery;
    do
        bot.Run();
    while (engine.GetEndResult().LevelCurrentState == LevelCurrentState::Continue && GetHelp(engine));
    auto result = engine.GetEndResult();
    if (result.LevelCurrentState == LevelCurrentState::Continue)
        result = {LevelCurrentState::Lost, 0, QuitReason::RegularEndGame};
    engine.OnLevelFinished(result);
    LevelModel::Instance().FinishLevel(result, engine);
    UserStateModel::Instance().OnLevelFinished(*LevelModel::Instance().LevelFinishedArgs);
    device.Frame();
    return result.LevelCurrentState == LevelCurrentState::Won;
}
