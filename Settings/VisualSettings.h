#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/Data/LevelDifficulty.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Colour.h"

#include <string>

struct LevelDifficultyPattern {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Regular;
    Colour Color;
    RECORD(LevelDifficultyPattern, LevelDifficulty, Color)
};

// Colours of the sparks on a badge.
struct UserBadgeGradient {
    int32_t UserBadgeId = 0;
    ColourGradient gradient;
    RECORD(UserBadgeGradient, UserBadgeId, gradient)
};

// Sprites, colours and ids that several screens share.
struct VisualSettings : DataAssetSettings<VisualSettings> {
    int32_t areaBlurDownsample = 1, areaBlurIterations = 1;  // for the picture of the room behind a level
    std::vector<LevelDifficultyPattern> DifficultyPatterns;
    Colour GardenLeagueColorPattern;
    static constexpr int32_t VipFrameId = 1389, DefaultFrameId = 1;  // for owners of the Season Pass, and for all other players
    int32_t totalProfilesCount = 12;
    int32_t totalEmblemsCount = 9;  // for teams
    std::vector<int32_t> frameIds{1, 2, 3, 4, 5, 6, 7, VipFrameId};
    // For the names of players with a Season Pass.
    Colour battlePassUsernameColor = Colour::Of("#6E3A8C"), battlePassOutlineColor = Colour::Of("#FFF3DC");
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

    Colour GetPatternColor(LevelDifficulty difficulty, bool isGardenLeague) const;  // throws if the difficulty has no colour

    const ColourGradient* GetUserBadgeGradient(int32_t badgeId) const;  // null if the badge has none

    static std::string GetEmblemSpriteName(int32_t id) { return "emblem_" + std::to_string(id); }
    std::string GetRandomEmblem() const;  // for a new team; never returns the last emblem
    // Returns the sprite for GuildInfo::logo, or "emblem_empty" if this version of the game doesn't have that emblem.
    std::string GetGuildEmblem(std::string_view logo) const;
    static const char* GetGuildActivityColor(int32_t activity);

    static const std::string& GetCardNumberName(CardRankInfo card);
    static const char* GetSuitImageName(CardSuit suit);
    // Returns the sprite that shows a colour or a suit on packed boxes and oysters.
    static const char* GetConditionImageName(const CardFilter& filter);
    static std::string GetBallImageName(const CardFilter& filter);  // the same for semaphores and mailbox ingredients; also handles ranks
};
