#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"
#include "Utility/RecordTypes.h"

// Settings that the server sends with every login. If it leaves out a value, the default here is used.

struct VideoAdPlacementSettings {
    bool enabled = true;
    int32_t numberOfTrialsInitial = 0, numberTries = 0, numberOfTriesPayer = 0, playDelayMin = 0, playDelayPayer = 0, unlockLevel = 0,
            parameter = 0;
    RECORD(VideoAdPlacementSettings, enabled, numberOfTrialsInitial, numberTries, numberOfTriesPayer, playDelayMin, playDelayPayer,
           unlockLevel, parameter)
};

struct VideoAdsSettings {
    bool enabledVideoAds = true;
    VideoAdPlacementSettings playLevelSettings;
    VideoAdPlacementSettings extraCardSettings{true, 5, 2, 1, 120, 120};
    VideoAdPlacementSettings startLevelExtraCard{.unlockLevel = 3};
    VideoAdPlacementSettings cardMasteryExtraLevel{.unlockLevel = 16};
    VideoAdPlacementSettings cardMasterySave{.numberTries = 5, .playDelayMin = 120, .unlockLevel = 17};
    VideoAdPlacementSettings randomPowerUp{true, 5, 2, 1, 120, 120};
    int32_t cardMasteryMultiplier = 1;
    double cardMasterySaveMultiplier = 0.75;
    RECORD(VideoAdsSettings, enabledVideoAds, playLevelSettings, extraCardSettings, startLevelExtraCard, cardMasteryExtraLevel,
           cardMasterySave, randomPowerUp, cardMasteryMultiplier, cardMasterySaveMultiplier)
};

struct RegistrationWallet {
    int32_t startCoins = 2000, livesStart = 5, wildcardStartAmount = 2, undoStartAmount = 3, extraCardsStartAmount = 0,
            boosterStartAmount = 2, powerUpsStartAmount = 1;
    RECORD(RegistrationWallet, startCoins, livesStart, wildcardStartAmount, undoStartAmount, extraCardsStartAmount, boosterStartAmount,
           powerUpsStartAmount)
};

struct PowerUpsDynamicSettings {
    bool swapCards = false, impactStreakOnPlay = false, impactStreakOnStock = true;
    RECORD(PowerUpsDynamicSettings, swapCards, impactStreakOnPlay, impactStreakOnStock)
};

struct RateMyAppSettings {
    bool enabled = true;
    int32_t unlockLevel = 16, numberWinningStreaks = 2, delayRateUsInDays = 90, laterDelayInDays = 14;
    RECORD(RateMyAppSettings, enabled, unlockLevel, numberWinningStreaks, delayRateUsInDays, laterDelayInDays)
};

struct PlatformSettings {
    int32_t latestBuildVersion = 0;       // if the game's own build number is lower, it offers an update
    int32_t minRequiredBuildVersion = 0;  // if the game's own build number is lower, it requires an update
    std::string storeLink;
    VideoAdsSettings videoAdsSettings;
    std::string supportLink, privacyPolicyLink, termsOfUseLink;
    int32_t tosVersion = 1;
    bool checkConsent = false;
    RegistrationWallet registrationWallet;
    int64_t specialOffersRefreshInHours = 48;
    PowerUpsDynamicSettings powerUpsSettings;
    RateMyAppSettings rateMyAppSettings;
    bool dynamicBalloonTargeting = false, enabledGoogleSignIn = true;
    RECORD(PlatformSettings, latestBuildVersion, minRequiredBuildVersion, storeLink, videoAdsSettings, supportLink, privacyPolicyLink,
           termsOfUseLink, tosVersion, checkConsent, registrationWallet, specialOffersRefreshInHours, powerUpsSettings, rateMyAppSettings,
           dynamicBalloonTargeting, enabledGoogleSignIn)
};

struct SocialSettings {
    std::string shareLink, instagramLink, facebookLink;
    int32_t coinReward = 500;
    RECORD(SocialSettings, shareLink, instagramLink, facebookLink, coinReward)
};

struct LevelDifficultyModifierGroup {
    LevelDifficulty levelDifficulty = LevelDifficulty::Hard;
    int32_t numCards = 0;
    RECORD(LevelDifficultyModifierGroup, levelDifficulty, numCards)
};

struct UserJourneyModifierGroup {
    std::string groupName;
    int32_t fromLevel = 0;
    std::vector<LevelDifficultyModifierGroup> modifiers;
    RECORD(UserJourneyModifierGroup, groupName, fromLevel, modifiers)
};

struct UserJourneyModifier {
    int64_t registrationTimestamp = 0;
    std::vector<UserJourneyModifierGroup> groups;
    RECORD(UserJourneyModifier, registrationTimestamp, groups)
};

struct DynamicDifficultySettings {
    int32_t payerOptimalFlowLevels = 5, payerOptimalFlowBonusCards = 5, payerForceMatchedCards = 3, payerFirstOptimalFlow = 10,
            payerFirstFlowBonusCards = 5, payerFirstForceMatchedCards = 3, welcomeBackOptimalFlowLevels = 5,
            welcomeBackOptimalBonusCards = 5, welcomeBackForceMatchedCards = 3, firstLoginTillLevel = 100, firstLoginFromLevel = 30,
            firstLoginBonusCards = 5, firstLoginForceMatchedCards = 1, firstLoginOptimalFlowLevels = 1;
    std::optional<UserJourneyModifier> userJourneyModifier;
    bool enableLongWinningStreakCheck = true;
    int32_t streakWinningDelayPayer = 10;
    RECORD(DynamicDifficultySettings, payerOptimalFlowLevels, payerOptimalFlowBonusCards, payerForceMatchedCards, payerFirstOptimalFlow,
           payerFirstFlowBonusCards, payerFirstForceMatchedCards, welcomeBackOptimalFlowLevels, welcomeBackOptimalBonusCards,
           welcomeBackForceMatchedCards, firstLoginTillLevel, firstLoginFromLevel, firstLoginBonusCards, firstLoginForceMatchedCards,
           firstLoginOptimalFlowLevels, userJourneyModifier, enableLongWinningStreakCheck, streakWinningDelayPayer)
};

struct DynamicSettings {
    int32_t ldVer = 0;  // version of the downloaded levels; 0 if there are none
    PlatformSettings platformSettings;
    bool ddaEnabled = true, trackLevelActions = false, trackWrongPlay = true, enableUserJourneyTest = true;
    SocialSettings socialSettings;
    bool enabledWelcomeBack = true, enableFirebaseAnalytics = true, enabledBadLevelReporting = false, enabledDebugPopup = false;
    int32_t guildUnlockLevel = 11;
    DynamicDifficultySettings dynamicDifficultySettings;
    std::string resolvedAddress;
    bool autoJoinGuild = true;
    int32_t maxForceNoMatch = 2;
    RECORD(DynamicSettings, ldVer, platformSettings, ddaEnabled, trackLevelActions, trackWrongPlay, enableUserJourneyTest, socialSettings,
           enabledWelcomeBack, enableFirebaseAnalytics, enabledBadLevelReporting, enabledDebugPopup, guildUnlockLevel,
           dynamicDifficultySettings, resolvedAddress, autoJoinGuild, maxForceNoMatch)
};
