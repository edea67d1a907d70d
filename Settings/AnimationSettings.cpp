#include "Settings/AnimationSettings.h"

// The level waits until all moving cards have arrived. A card with a speed of 0 would block it.
std::string AnimationSettings::ValidateSettings() const {
    for (float speed : {landingJumpSpeed, scrollSpeed, cardTableToWasteLandingSpeed, cardTableToWasteLinearMoveSpeed,
                        flyingObjectPowerUpSpeed, flyInSpeed, directionalScrollSpeed})
        if (!(speed > 0))
            return "A speed must be above 0!";

    for (float seconds :
         {jumpDuration, minLandingDuration, maxFlyingObjectPowerUpDuration, minFlyingObjectPowerUpDuration, levelWonCardMoveDuration,
          levelWonHalfScaleInDuration, levelWonHalfScaleOutDuration, depthDelay, eachCardInDepthDelay, revealDuration,
          moveCardFromStreakToStockDuration, maxScrollDuration, maxDirectionalScrollDuration, maxFactoryScrollDuration})
        if (!(seconds >= 0 && seconds <= 10))
            return "A motion must take between 0 and 10 seconds!";
    return {};
}
