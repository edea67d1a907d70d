#pragma once

#include "GameMechanics/Data/TableElementSettings.h"
#include "GameMechanics/TableElements/RotatedRect.h"

struct DirectionScrollSettings : TableElementSettings {
    DirectionScrollSettings() { ElementType = TableElementType::DirectionalScroll; }

    // The area of the belt. All elements in it move along with the belt.
    Vector2 RayCastSize, RayCastPosition;
    Vector3 RayCastRotation;
    Vector3 BottomPosition;  // the end of the belt, from which distances are measured
    RECORD_OF_BASE(DirectionScrollSettings, TableElementSettings, RayCastSize, RayCastPosition, RayCastRotation, BottomPosition)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<DirectionScrollSettings>(*this); }
    void MoveTo(const Place& place) override;
    bool IsCarrier() const override { return true; }
    bool Carries(Vector2 place) const override {
        return RotatedRect::Around(RayCastPosition, RayCastSize, InRadians(RayCastRotation)).Contains(place);
    }
};
