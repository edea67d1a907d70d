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
#include "Utility/Contains.h"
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

// Whether the player has won all levels of the journey, and now plays earlier levels again with other cards.
bool ProgressionModel::IsEndGame() const {
    return CurrentUserJourneyLevel() > static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
}

const LevelJourneySettings& ProgressionModel::NexLevel() const {
    if (IsEndGame() && Progress().EndGameInfo)
        return Progress().EndGameInfo->LevelJourneySettings;

    auto& journey = UserJourneySettings::Instance().levelJourneySettingsList;
    int level = std::clamp(CurrentUserJourneyLevel(), 1, static_cast<int>(journey.size()));
    return journey.at(static_cast<size_t>(level - 1));
}

// Before a level starts, a banner shows by how much its rewards are multiplied. Difficult levels bring more, and the player can win a bonus
// that multiplies rewards for some time. Bonus levels bring no such rewards. Without a multiplier, there is no banner.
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

// The server can divide new players into groups, whose levels have more or fewer cards in the stock. Returns the number of extra cards for
// this player's group, which is negative for fewer cards.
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
    // A player who has won all levels of the journey plays earlier ones again, which are called end game levels.
    auto& endGame = data.Get<ProgressionData>().EndGameInfo;
    bool hasEndGameLevel = endGame && endGame->LevelJourneySettings.InternalLevel != 0;
    if (IsEndGame() && !hasEndGameLevel)
        CreateNextEndGameLevel();

    // The server can divide new players into groups, whose levels have more or fewer cards (see GetExtraCardsModifier). The player's id
    // decides which group it is.
    _group.reset();
    auto& modifier = loginResponse.dynSett.dynamicDifficultySettings.userJourneyModifier;
    if (modifier && !modifier->groups.empty() && loginResponse.registrationTimestamp >= modifier->registrationTimestamp) {
        size_t groupIndex = static_cast<size_t>(UserIdManager::UserId()) % modifier->groups.size();
        _group = modifier->groups[groupIndex];
    }
    AnalyticsTracker::Subject.journeyGroup = GetModifierGroup();
    UpdateGameHeader();  // adds the player's level to all later requests and analytics events
}

// Counts a finished level. A won level unlocks the next one of the journey. A player who has won the whole journey plays earlier levels
// again (end game levels), which only count for the totals.
void ProgressionModel::OnLevelFinished(const LevelFinishedArgs& args) {
    auto& progress = Progress();
    ++progress.totalPlayedLevels;
    ++NumberOfLevelsThisSession;

    if (args.Won) {
        ++progress.totalWonLevels;
        bool wasEndGame = args.LevelConfig->LevelProgressionStats.IsEndGame;
        if (!wasEndGame) {
            ++progress.wonLevel;  // the last won level
            ++progress.currentUserJourneyLevel;  // the next one to play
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
    UpdateGameHeader();  // later requests and analytics events contain the new level
    SaveState();
}

// Counts a level as lost, because the app was killed during it.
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

// Lets the player continue with this level, as if all levels before it were won.
void ProgressionModel::ReachLevel(int level) {
    auto& progress = Progress();
    progress.currentUserJourneyLevel = std::max(1, level);
    int32_t wonLevels = progress.currentUserJourneyLevel - 1;
    progress.wonLevel = wonLevels;
    progress.totalWonLevels = wonLevels;
    progress.totalPlayedLevels = wonLevels;
    progress.UpdateWinRate();

    if (IsEndGame())
        CreateNextEndGameLevel();
    UpdateGameHeader();
    SaveState();
}

// Returns the earlier levels from which the next level after the end of the journey is drawn: those with this difficulty that the player
// hasn't played lately. If there are none, also returns levels that were played lately, or else levels with any difficulty.
static std::vector<int32_t> FindEndGameLevels(LevelDifficulty difficulty, const std::vector<int32_t>& playedLevels) {
    auto& settings = UserJourneySettings::Instance();
    auto& journey = settings.levelJourneySettingsList;
    auto levelCount = static_cast<int>(journey.size());
    // With the limits 20 and 300, these are the levels 21 to 299.
    int firstIndex = std::clamp(settings.minEndGameLevelIndex, 0, levelCount - 1);
    int endIndex = std::clamp(settings.maxEndGameLevelIndex - 1, firstIndex + 1, levelCount);

    std::vector<int32_t> newLevels, levelsWithDifficulty, allLevels;
    for (int i = firstIndex; i < endIndex; ++i) {
        auto& level = journey[static_cast<size_t>(i)];
        allLevels.push_back(level.InternalLevel);
        if (level.UserDifficulty != difficulty)
            continue;

        levelsWithDifficulty.push_back(level.InternalLevel);
        bool wasPlayed = Contains(playedLevels, level.InternalLevel);
        if (!wasPlayed)
            newLevels.push_back(level.InternalLevel);
    }

    if (!newLevels.empty())
        return newLevels;
    return levelsWithDifficulty.empty() ? allLevels : levelsWithDifficulty;
}

// Chooses the next level for a player who has won all levels of the journey. gardenLeagueList says in which order easy and difficult levels
// follow. The level itself is a random earlier one with that difficulty.
void ProgressionModel::CreateNextEndGameLevel() {
    FreeRandom random;
    auto& progress = Progress();
    if (!progress.EndGameInfo)
        progress.EndGameInfo.emplace();
    auto& info = *progress.EndGameInfo;

    LevelJourneySettings nextLevel;
    nextLevel.UserDifficulty = LevelDifficulty::Regular;
    auto& patterns = UserJourneySettings::Instance().gardenLeagueList;
    if (!patterns.empty()) {
        auto count = static_cast<int>(patterns.size());
        int index = std::clamp(info.CurrentIndex, 0, count - 1);
        info.CurrentIndex = (info.CurrentIndex + 1) % count;

        auto& pattern = patterns[static_cast<size_t>(index)];
        nextLevel.UserDifficulty = pattern.UserDifficulty;
        nextLevel.ExtraStartCards = pattern.ExtraStartCards;
        nextLevel.MomGiftControl = pattern.MomGiftControl;
        nextLevel.SuperCopterControl = pattern.SuperCopterControl;
    }

    auto& playedLevels = progress.previousPlayedLevels;
    auto possibleLevels = FindEndGameLevels(nextLevel.UserDifficulty, playedLevels);
    nextLevel.InternalLevel = random.Pick(possibleLevels);
    info.LevelJourneySettings = nextLevel;

    playedLevels.push_back(nextLevel.InternalLevel);
    if (playedLevels.size() > PreviousPlayedLevelsSize)
        playedLevels.erase(playedLevels.begin());
    SaveState();
}

// Each request to the server and each analytics event says how far the player has come.
void ProgressionModel::UpdateGameHeader() {
    RestService::Instance().AddGameHeader(RestService::CurrentUserLevel, Compose(CurrentUserJourneyLevel()));
    auto& subject = AnalyticsTracker::Subject;
    subject.userLevel = CurrentUserJourneyLevel();
    subject.totalPlayedLevels = Progress().totalPlayedLevels;
    subject.winRate = static_cast<double>(Progress().winRate);
}

MODEL(ProgressionModel)
PART_OF_USER_DATA(ProgressionData, ProgressionData)
