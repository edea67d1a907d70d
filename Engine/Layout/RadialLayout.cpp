#include "Engine/Layout/RadialLayout.h"

#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <numbers>

COMPONENT(RadialLayout, LayoutGroup, distance, startAngle, minAngle, maxAngle)

// Places the children on a circle around the middle of the object, or on a part of this circle, at equal distances.
void RadialLayout::Arrange() {
    auto children = Children();
    float span = maxAngle - minAngle;
    // On a full circle, the last child is followed by the first one, so there is one more gap.
    bool isFullCircle = std::abs(span) >= 360;
    float gaps = static_cast<float>(children.size()) - (isFullCircle ? 0.0f : 1.0f);

    for (size_t i = 0; i < children.size(); ++i) {
        float angle = startAngle + minAngle + (gaps > 0 ? span * static_cast<float>(i) / gaps : 0);
        float radians = angle * std::numbers::pi_v<float> / 180;
        auto& child = *children[i].object;
        child.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        child.SetAnchoredPosition({std::cos(radians) * distance, std::sin(radians) * distance});
    }
}
