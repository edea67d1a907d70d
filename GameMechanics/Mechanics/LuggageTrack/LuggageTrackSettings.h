#pragma once

#include "GameMechanics/Data/TableElementSettings.h"
#include "GameMechanics/TableElements/RotatedRect.h"

// The settings of a LuggageTrack. Its position and Size are those of the window through which the player sees the track.
struct LuggageTrackSettings final : TableElementSettings {
    LuggageTrackSettings() { ElementType = TableElementType::LuggageTrack; }

    int32_t MovementParts = 8;  // steps in one round
    // The area of the whole track. All elements in it move along with the track. Its rotation is that of the window; RayCastRotation
    // is only for the designer of the level.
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

    float Increment() const { return RayCastSize.x / static_cast<float>(MovementParts); }  // the length of a step
    Vector2 ToTrackPosition(const Vector3& place) const;  // x along the track from its end, y above its centre line
    float HalfLengthOf(const TableElementSettings& rider) const;  // half the rider's length along the track
    bool StopsAtWindowEdge(
        const TableElementSettings& rider) const;  // true if the rider would stop half inside the window and half outside
};
