#include "Model/Progression/ProgressionModel.h"

#include "Communication/RestService.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Level/LevelFinishedArgs.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/DynamicDifficultyModel.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/User/UserIdManager.h"
#include "Model/UserDataOrder.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Records/Login/LoginMessages.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Settings/GeneralSettings.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"
#include "Utility/MathUtil.h"
#include "Utility/Time/GameTime.h"

#include <algorithm>

void ProgressionData::UpdateWinRate() {
    winRate = totalPlayedLevels > 0 ? MathUtil::ToRound(static_cast<float>(totalWonLevels) / static_cast<float>(totalPlayedLevels)) : 0;
}

ProgressionData& ProgressionModel::Progress() { return Data<ProgressionData>(); }

int ProgressionModel::WonLevels() const { return HasData() ? Progress().wonLevel : 0; }
int ProgressionModel::CurrentUserJourneyLevel() const { return Progress().currentUserJourneyLevel; }
int ProgressionModel::CurrentWinningStreak() const { return Progress().currentWinningStreak; }
int ProgressionModel::CurrentLoseStreak() const { return Progress().currentLoseStreak; }

bool ProgressionModel::IsEndGame() const {
    return CurrentUserJourneyLevel() > static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
}

const LevelJourneySettings& ProgressionModel::NexLevel() const {
    if (IsEndGame() && Progress().EndGameInfo)
        return Progress().EndGameInfo->LevelJourneySettings;
    auto& journey = UserJourneySettings::Instance().levelJourneySettingsList;
    return journey.at(static_cast<size_t>(std::clamp(CurrentUserJourneyLevel(), 1, static_cast<int>(journey.size())) - 1));
}

RewardBannerData ProgressionModel::GetNextLevelBannerData() const {
    auto& settings = GeneralSettings::Instance();
    RewardBannerData banner;
    if (BonusRewardsModel::Instance().IsActive(RewardType::RewardsMultiplier)) {
        banner.IsRewardBonus = true;
        banner.Multiplier = BonusRewardsModel::Instance().GetRewardMultiplier();
    }
    switch (NexLevel().UserDifficulty) {
    case LevelDifficulty::Regular: break;
    case LevelDifficulty::Bonus: banner.Multiplier = 1; break;
    case LevelDifficulty::Hard:
        banner.Multiplier *= settings.hardLevelMultiplier;
        banner.LevelDifficulty = LevelDifficulty::Hard;
        break;
    case LevelDifficulty::ExtraHard:
        banner.Multiplier *= settings.extraHardLevelMultiplier;
        banner.LevelDifficulty = LevelDifficulty::ExtraHard;
        break;
    }
    return banner;
}

int ProgressionModel::GetExtraCardsModifier(LevelDifficulty difficulty) const {
    if (!_group || CurrentUserJourneyLevel() < _group->fromLevel)
        return 0;
    for (auto& modifier : _group->modifiers)
        if (modifier.levelDifficulty == difficulty)
            return modifier.numCards;
    return 0;
}

int ProgressionModel::GetLongWinningStreakPenalty() const { return DynamicDifficultyModel::Instance().GetWinningPenalty(); }

void ProgressionModel::Initialize(const LoginResponse& loginResponse, UserData& data) {
    auto& endGame = data.Get<ProgressionData>().EndGameInfo;
    if (IsEndGame() && (!endGame || endGame->LevelJourneySettings.InternalLevel == 0))
        CreateNextEndGameLevel();
    _group.reset();
    auto& modifier = loginResponse.dynSett.dynamicDifficultySettings.userJourneyModifier;
    if (modifier && !modifier->groups.empty() && loginResponse.registrationTimestamp >= modifier->registrationTimestamp)
        _group = modifier->groups[static_cast<size_t>(UserIdManager::UserId()) % modifier->groups.size()];
    AnalyticsTracker::Subject.journeyGroup = GetModifierGroup();
    UpdateGameHeader();
}

void ProgressionModel::OnLevelFinished(const LevelFinishedArgs& args) {
    auto& progress = Progress();
    ++progress.totalPlayedLevels;
    ++NumberOfLevelsThisSession;
    if (args.Won) {
        ++progress.totalWonLevels;
        bool wasEndGame = args.LevelConfig->LevelProgressionStats.IsEndGame;
        if (!wasEndGame) {
            ++progress.wonLevel;
            ++progress.currentUserJourneyLevel;
        }
        if (wasEndGame || IsEndGame())
            CreateNextEndGameLevel();
        progress.currentLoseStreak = 0;
        ++progress.currentWinningStreak;
    } else {
        ++progress.currentLoseStreak;
        progress.currentWinningStreak = 0;
    }
    progress.UpdateWinRate();
    UpdateGameHeader();
    SaveState();
}

void ProgressionModel::OnBackgroundForceQuit() {
    auto& progress = Progress();
    progress.currentWinningStreak = 0;
    ++progress.totalPlayedLevels;
    ++progress.currentLoseStreak;
    progress.UpdateWinRate();
}

void ProgressionModel::OnBoughtExtraCardAddition() {
    Progress().lastPaidUserLevel = CurrentUserJourneyLevel();
    Progress().lastPaidTimestamp = GameTime::UtcNowTimestamp();
    SaveState();
}

void ProgressionModel::ResetEndGameIndex() {
    Progress().EndGameInfo.reset();
    CreateNextEndGameLevel();
}

void ProgressionModel::Reach(int level) {
    auto& progress = Progress();
    progress.currentUserJourneyLevel = std::max(1, level);
    progress.wonLevel = progress.totalWonLevels = progress.totalPlayedLevels = progress.currentUserJourneyLevel - 1;
    progress.UpdateWinRate();
    if (IsEndGame())
        CreateNextEndGameLevel();
    UpdateGameHeader();
    SaveState();
}

// Chooses the next level for a player who has won all levels of the journey: an earlier level that has the next difficulty in
// gardenLeagueList and that the player hasn't played lately. If there is none, chooses a level that was played lately, or else a level
// with any difficulty.
void ProgressionModel::CreateNextEndGameLevel() {
    FreeRandom random;
    auto& settings = UserJourneySettings::Instance();
    auto& progress = Progress();
    if (!progress.EndGameInfo)
        progress.EndGameInfo.emplace();
    auto& info = *progress.EndGameInfo;
    LevelJourneySettings next;
    next.UserDifficulty = LevelDifficulty::Regular;
    if (!settings.gardenLeagueList.empty()) {
        auto count = static_cast<int>(settings.gardenLeagueList.size());
        auto& pattern = settings.gardenLeagueList[static_cast<size_t>(std::clamp(info.CurrentIndex, 0, count - 1))];
        info.CurrentIndex = (info.CurrentIndex + 1) % count;
        next.UserDifficulty = pattern.UserDifficulty;
        next.ExtraStartCards = pattern.ExtraStartCards;
        next.MomGiftControl = pattern.MomGiftControl;
        next.SuperCopterControl = pattern.SuperCopterControl;
    }
    auto& journey = settings.levelJourneySettingsList;
    auto& played = progress.previousPlayedLevels;
    auto last = static_cast<int>(journey.size());
    int from = std::clamp(settings.minEndGameLevelIndex, 0, last - 1), to = std::clamp(settings.maxEndGameLevelIndex - 1, from + 1, last);
    std::vector<int32_t> candidates;
    for (int wishes = 2; wishes >= 0 && candidates.empty(); --wishes)
        for (int i = from; i < to; ++i) {
            auto& level = journey[static_cast<size_t>(i)];
            bool isFresh = std::find(played.begin(), played.end(), level.InternalLevel) == played.end();
            if ((wishes < 2 || isFresh) && (wishes < 1 || level.UserDifficulty == next.UserDifficulty))
                candidates.push_back(level.InternalLevel);
        }
    next.InternalLevel = random.Pick(candidates);
    info.LevelJourneySettings = next;
    played.push_back(next.InternalLevel);
    if (played.size() > PreviousPlayedLevelsSize)
        played.erase(played.begin());
    SaveState();
}

void ProgressionModel::UpdateGameHeader() {
    RestService::Instance().AddGameHeader(RestService::CurrentUserLevel, Compose(CurrentUserJourneyLevel()));
    auto& subject = AnalyticsTracker::Subject;
    subject.userLevel = CurrentUserJourneyLevel();
    subject.totalPlayedLevels = Progress().totalPlayedLevels;
    subject.winRate = static_cast<double>(Progress().winRate);
}

MODEL(ProgressionModel)
PART_OF_USER_DATA(ProgressionData, ProgressionData)
