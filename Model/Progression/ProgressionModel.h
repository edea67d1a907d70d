#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"
#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"

struct LevelJourneySettings;
struct ProgressionData;

// The multiplier and the difficulty that the button of the next level shows.
struct RewardBannerData {
    int32_t Multiplier = 1;
    bool IsRewardBonus = false;
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Regular;
};

// The player's progress: the next level, and how many levels in a row were won or lost.
class ProgressionModel : public BaseModel<ProgressionModel> {
public:
    static constexpr size_t PreviousPlayedLevelsSize = 5;

    int NumberOfLevelsThisSession = 0;

    int WonLevels() const;
    int CurrentUserJourneyLevel() const;
    int CurrentWinningStreak() const;
    int CurrentLoseStreak() const;
    bool IsEndGame() const;
    const LevelJourneySettings& NexLevel() const;
    RewardBannerData GetNextLevelBannerData() const;

    int GetExtraCardsModifier(LevelDifficulty difficulty) const;
    int GetLongWinningStreakPenalty() const;
    std::string GetModifierGroup() const { return _group ? _group->groupName : std::string(); }

    void OnBoughtExtraCardAddition();
    void OnBackgroundForceQuit();  // counts a level as lost if the app was killed during it
    void ResetEndGameIndex();
    void ReachLevel(int level);  // changes the progress as if the player had won all levels before this one

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

private:
    static ProgressionData& Progress();
    void CreateNextEndGameLevel();
    void UpdateGameHeader();

    std::optional<UserJourneyModifierGroup> _group;
};
