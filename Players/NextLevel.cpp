#include "Players/NextLevel.h"

#include "Features/MomsGift/MomsGiftModel.h"
#include "Model/Level/LevelModel.h"
#include "Model/Level/PlayerLevelContext.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Settings/Levels/LevelSettingsLoader.h"

LevelEndResultState NextLevel::Play(FreeRandom& random) const {
    auto& level = LevelModel::Instance();
    level.StartLevel(ProgressionModel::Instance().NexLevel(), MomsGiftModel::Instance().GetStartingData(), false, 0, powerUps,
                     std::nullopt);
    pass();

    auto settings = LevelSettingsLoader::Load(level.LevelJourneySettings.InternalLevel);
    auto config = level.CreateLevelConfig(settings.CloneInput(), settings.LastResimulatedTimestamp);
    PlayerLevelContext context;
    SolitaireEngine engine(context, FreeRandom(random.Next()));
    auto result = play(engine, config);

    engine.OnLevelFinished(result);
    level.FinishLevel(result, engine);
    UserStateModel::Instance().OnLevelFinished(*level.LevelFinishedArgs);
    return result;
}
