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

// The app was closed during a level. This counts as a loss, so the player also loses the gifts.
void MomsGiftModel::OnForcedLoseLife() {
    if (!Unlocked())
        return;
    Data<MomsGiftData>().currentValue = 0;
    SaveState();
}

static void LogLostGifts(const LevelConfig& level, int32_t giftCount) {
    AnalyticsTracker::LogEvent("MomsGiftLost", {{"userLevel", level.LevelProgressionStats.UserJourneyLevel}, {"value", giftCount}});
}

// Mom's Gift: with each win in a row, the next level starts with one more gift. A lost level takes all gifts away.
void MomsGiftModel::OnLevelFinished(const LevelFinishedArgs& args) {
    auto& starter = args.LevelConfig->MomsGiftLevelStarter;
    if (!starter || !starter->Enabled)
        return;

    auto& giftCount = Data<MomsGiftData>().currentValue;
    if (args.Won) {
        if (giftCount >= MaxRewards())
            return;
        ++giftCount;
    } else {
        constexpr int LoggedGiftCount = 3;  // analytics only counts players who lose three gifts
        if (giftCount == LoggedGiftCount)
            LogLostGifts(*args.LevelConfig, giftCount);
        giftCount = 0;
    }
    SaveState();
}

MODEL(MomsGiftModel)
PART_OF_USER_DATA(MomsGiftData, MomsGiftData)
