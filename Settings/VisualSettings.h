#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

#include <string>

struct LevelDifficultyPattern {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Regular;
    Colour Color;
    RECORD(LevelDifficultyPattern, LevelDifficulty, Color)
};

// The sparks of a patch.
struct UserBadgeGradient {
    int32_t UserBadgeId = 0;
    ColourGradient gradient;
    RECORD(UserBadgeGradient, UserBadgeId, gradient)
};

// Which pictures and colours show what.
struct VisualSettings : DataAssetSettings<VisualSettings> {
    int32_t areaBlurDownsample = 1, areaBlurIterations = 1;  // of the room behind a level: so much smaller, blurred so often
    std::vector<LevelDifficultyPattern> DifficultyPatterns;
    Colour GardenLeagueColorPattern;
    static constexpr int32_t VipFrameId = 1389, DefaultFrameId = 1;  // the season pass's, and everybody's
    int32_t totalProfilesCount = 12;
    int32_t totalEmblemsCount = 9;  // of teams
    std::vector<int32_t> frameIds{1, 2, 3, 4, 5, 6, 7, VipFrameId};
    Colour battlePassUsernameColor = Colour::Of("#6E3A8C"), battlePassOutlineColor = Colour::Of("#FFF3DC");  // names of pass holders
    std::vector<UserBadgeGradient> UserBadgeGradients;
    RECORD(VisualSettings, areaBlurDownsample, areaBlurIterations, DifficultyPatterns, GardenLeagueColorPattern, totalProfilesCount,
           totalEmblemsCount, frameIds, battlePassUsernameColor, battlePassOutlineColor, UserBadgeGradients)

    std::string ValidateSettings() const {
        if (areaBlurDownsample < 1 || areaBlurDownsample > 16 || areaBlurIterations < 0 || areaBlurIterations > 8)
            return "The room behind a level must be 1 to 16 times smaller, and blurred 0 to 8 times!";
        return totalProfilesCount > 0 && totalEmblemsCount > 0
                   ? ""
                   : "There must be a picture for players without one, and an emblem for teams!";
    }

    Colour GetPatternColor(LevelDifficulty difficulty, bool isGardenLeague) const;  // throws for a difficulty without one

    const ColourGradient* GetUserBadgeGradient(int32_t badgeId) const;                // none for a patch that it doesn't know

    static std::string GetEmblemSpriteName(int32_t id) { return "emblem_" + std::to_string(id); }
    std::string GetRandomEmblem() const;  // to begin with; the last one has to be chosen
    std::string GetGuildEmblem(std::string_view logo) const;  // as a team's record has it; an empty pocket if we don't have that one
    static const char* GetGuildActivityColor(int32_t activity);

    static const std::string& GetCardNumberName(CardRankInfo card);
    static const char* GetSuitImageName(CardSuit suit);
    // The sign of a colour or a suit, as it stands on a bow or a shell.
    static const char* GetConditionImageName(const CardFilter& filter);
    static std::string GetBallImageName(const CardFilter& filter);  // the same on a ball of yarn or a letter, also for a rank
};
