#include "Features/MomsGift/MomsGiftModel.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/ModelOrder.h"
#include "Model/UserDataOrder.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Settings/Economy/MomsGiftSettings.h"

bool MomsGiftModel::Unlocked() const { return LastLevelWon() >= MomsGiftSettings::Instance().UnlockLevel; }
int MomsGiftModel::MaxRewards() const { return MomsGiftSettings::Instance().MaxStreak(); }

MomsGiftLevelStarter MomsGiftModel::GetStartingData() const {
    auto starter = MomsGiftSettings::Instance().CreateByLevel(CurrentValue());
    starter.Enabled = Unlocked();
    return starter;
}

void MomsGiftModel::OnForcedLoseLife() {
    if (!Unlocked())
        return;
    Data<MomsGiftData>().currentValue = 0;
    SaveState();
}

void MomsGiftModel::OnLevelFinished(const LevelFinishedArgs& args) {
    auto& starter = args.LevelConfig->MomsGiftLevelStarter;
    if (!starter || !starter->Enabled)
        return;

    auto& value = Data<MomsGiftData>().currentValue;
    if (args.Won) {
        if (value >= MaxRewards())
            return;
        ++value;
    } else {
        constexpr int AllGifts = 3;
        if (value == AllGifts)
            AnalyticsTracker::LogEvent("MomsGiftLost",
                                       {{"userLevel", args.LevelConfig->LevelProgressionStats.UserJourneyLevel}, {"value", value}});
        value = 0;
    }
    SaveState();
}

MODEL(MomsGiftModel)
PART_OF_USER_DATA(MomsGiftData, MomsGiftData)
