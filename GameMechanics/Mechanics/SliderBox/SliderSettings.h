#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// The half of a box that its lid covers. Level files contain the numbers: never change one.
ENUM(SliderBoxStartState, int32_t, Left = 0, Right = 1)

struct SliderSettings final : TableElementSettings {
    SliderSettings() { ElementType = TableElementType::Slider; }

    SliderBoxStartState StartState = SliderBoxStartState::Left;
    bool StartRandom = false;
    Vector3 LeftPosition, RightPosition;  // the middle of each half
    RECORD_OF_BASE(SliderSettings, TableElementSettings, StartState, StartRandom, LeftPosition, RightPosition)

    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<SliderSettings>(*this); }
    void MoveTo(const Place& place) override;
    RotatedRect HalfAround(const Vector3& middle) const;
};
