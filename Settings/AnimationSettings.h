/*
 * Holds the speeds, durations and easings of the card animations, and turns the distance between
 * two points into a travel time. The three calculations share one pattern: the length of the way
 * divided by a speed from this record. They give a finite time only while that speed is above 0,
 * which ValidateSettings demands. Only the time for a flying power-up is also kept between two
 * limits.
 */
#pragma once

#include "Engine/Tweens/Ease.h"
#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Vector.h"

#include <algorithm>
#include <string>

// Timing of the card animations. Durations are in seconds, speeds in units per second.
struct AnimationSettings : DataAssetSettings<AnimationSettings> {
    float landingJumpSpeed = 10;
    Ease jumpEase = Ease::Linear;
    float cardJumpPower = 200;
    float jumpDuration = 0.5f;
    float minLandingDuration = 0.3f;
    float scrollSpeed = 1500;
    bool cardTableToWasteAnimationIntroEnabled = true;
    float cardTableToWasteLandingSpeed = 5;
    float cardTableToWasteLinearMoveSpeed = 1000;
    // The two durations limit the result of CalculatePowerUpFlyingDistanceDuration. With these
    // defaults, the speed decides only for ways between 1200 and 1600 units.
    float flyingObjectPowerUpSpeed = 2000, maxFlyingObjectPowerUpDuration = 0.8f, minFlyingObjectPowerUpDuration = 0.6f;
    float levelWonCardMoveDuration = 0.6f, levelWonHalfScaleInDuration = 0.3f, levelWonHalfScaleOutDuration = 0.2f;
    float flyInSpeed = 3000;
    Ease flyInEase = Ease::InSine;
    float depthDelay = 200, eachCardInDepthDelay = 0.3f;  // when the table is dealt
    float revealDuration = 0.2f;                          // for the shake of a card that is turned face up
    Vector3 revealStrength{1, 1, 1};
    float revealRandomness = 0;
    int32_t revealVibrato = 10;
    float moveCardFromStreakToStockDuration = 1.25f;
    float maxScrollDuration = 1.2f, maxDirectionalScrollDuration = 0.8f, maxFactoryScrollDuration = 1.2f;
    float directionalScrollSpeed = 1700;
    RECORD(AnimationSettings, landingJumpSpeed, jumpEase, cardJumpPower, jumpDuration, minLandingDuration, scrollSpeed,
           cardTableToWasteAnimationIntroEnabled, cardTableToWasteLandingSpeed, cardTableToWasteLinearMoveSpeed, flyingObjectPowerUpSpeed,
           maxFlyingObjectPowerUpDuration, minFlyingObjectPowerUpDuration, levelWonCardMoveDuration, levelWonHalfScaleInDuration,
           levelWonHalfScaleOutDuration, flyInSpeed, flyInEase, depthDelay, eachCardInDepthDelay, revealDuration, revealStrength,
           revealRandomness, revealVibrato, moveCardFromStreakToStockDuration, maxScrollDuration, maxDirectionalScrollDuration,
           maxFactoryScrollDuration, directionalScrollSpeed)

    std::string ValidateSettings() const;

    // The time grows with the distance without a limit: at the default speed of 5, a way of 10
    // units takes 2 seconds. If both points are the same, it is 0.
    float CalculateCardDistanceDuration(Vector3 start, Vector3 end) const { return (end - start).Length() / cardTableToWasteLandingSpeed; }
    // Works in the same way with its own speed: by default, 500 units take half a second.
    float CalculateCardDistanceDurationLinear(Vector3 start, Vector3 end) const {
        return (end - start).Length() / cardTableToWasteLinearMoveSpeed;
    }
    float CalculatePowerUpFlyingDistanceDuration(Vector3 start, Vector3 end) const {
        float duration = (end - start).Length() / flyingObjectPowerUpSpeed;
        // By default, 1000 units would take 0.5 seconds and are slowed down to 0.6, 1400 units
        // keep their 0.7, and 3000 units take 0.8 instead of 1.5. The minimum is applied last, so
        // it would win over a smaller maximum.
        return std::max(minFlyingObjectPowerUpDuration, std::min(maxFlyingObjectPowerUpDuration, duration));
    }
};
