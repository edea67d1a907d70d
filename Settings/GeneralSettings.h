#pragma once

#include "Services/Bundles/DataAssetSettings.h"

// General switches and limits of the game.
struct GeneralSettings : DataAssetSettings<GeneralSettings> {
    bool enabledUndo = true;
    bool enabledBuyWildcard = true;
    bool shouldDisplayClick = true;         // shows a mark where the player touches the screen
    bool forceUniqueSeeds = false;          // after a lost level, the next try gets another seed than the last two tries
    float deckActionFastClickDelay = 0.2f;  // minimum seconds between two cards drawn from the stock
    int32_t hardLevelMultiplier = 3, extraHardLevelMultiplier = 5;
    int32_t minDeckSizeEndGame = 5;
    int32_t liveEventsSyncIntervalMin = 5;
    int32_t hintEnabledTillUserLevel = 6;
    float hintDelayInSeconds = 5;
    int32_t nextCardHintEnabledTillUserLevel = 6;
    float nextCardHintDelayInSeconds = 5;
    int32_t lifeRefillMillis = 1800000;
    int32_t changeUsernameTutorial = 4;  // number of won levels after which players can choose a name and a picture
    int32_t maxNameCharacter = 16;
    bool discordLinkEnabled = false;
    std::string discordLink;
    RECORD(GeneralSettings, enabledUndo, enabledBuyWildcard, shouldDisplayClick, forceUniqueSeeds, deckActionFastClickDelay,
           hardLevelMultiplier, extraHardLevelMultiplier, minDeckSizeEndGame, liveEventsSyncIntervalMin, hintEnabledTillUserLevel,
           hintDelayInSeconds, nextCardHintEnabledTillUserLevel, nextCardHintDelayInSeconds, lifeRefillMillis, changeUsernameTutorial,
           maxNameCharacter, discordLinkEnabled, discordLink)

    std::string ValidateSettings() const {
        bool isFine = lifeRefillMillis > 0 && liveEventsSyncIntervalMin > 0 && maxNameCharacter > 0 && deckActionFastClickDelay < 5;
        return isFine ? "" : "A period or a length must be above 0, and the delay between two draws below 5 seconds!";
    }
};
