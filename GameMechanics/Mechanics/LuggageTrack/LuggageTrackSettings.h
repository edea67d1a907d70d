#pragma once

#include "GameMechanics/Data/TableElementSettings.h"
#include "GameMechanics/TableElements/RotatedRect.h"

// The place and size of the entry are those of the window in which the track is seen.
struct LuggageTrackSettings final : TableElementSettings {
    LuggageTrackSettings() { ElementType = TableElementType::LuggageTrack; }

    int32_t MovementParts = 8;  // steps once round
    // The whole track: whatever lies on it rides along. It turns with the window; its own rotation is for who builds the level.
    Vector2 RayCastSize;
    Vector3 RayCastRotation, RayCastPosition, BottomPosition;
    RECORD_OF_BASE(LuggageTrackSettings, TableElementSettings, MovementParts, RayCastSize, RayCastRotation, RayCastPosition, BottomPosition)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<LuggageTrackSettings>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    void MoveTo(const Place& place) override;
    bool IsCarrier() const override { return true; }
    bool Carries(Vector2 place) const override {
        return RotatedRect::Around(RayCastPosition, RayCastSize, RotationInRadians()).Contains(place);
    }

    float Increment() const { return RayCastSize.x / static_cast<float>(MovementParts); }  // a step
    Vector2 FromEnd(const Vector3& place) const;                                           // along the track, and above its middle
    float ReachOf(const TableElementSettings& rider) const;                                // along the track, from the rider's middle
    bool StopsAtItsEnds(const TableElementSettings& rider) const;                          // half in the window and half out of it
};
