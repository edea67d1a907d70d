#include "Outline.h"

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/TableElements/RotatedRect.h"

#include <algorithm>

Outline::Outline(const std::vector<CardSettingsInfo>& cards) {
    for (auto& card : cards) {
        auto rect = RotatedRect::Around(card.position, CardUtil::RegularCardSize, card.RotationInRadians());
        for (int row = 0; row < Rows; ++row)
            for (int column = 0; column < Columns; ++column) {
                Vector2 point{(static_cast<float>(column) + 0.5f - Columns / 2) * Step, (static_cast<float>(row) + 0.5f - Rows / 2) * Step};
                if (!rect.Contains(point))
                    continue;
                _ground.set(static_cast<size_t>(row * Columns + column));
                _mirrored.set(static_cast<size_t>(row * Columns + Columns - 1 - column));
            }
    }
}

int Outline::PercentCommonTo(const Outline& other) const {
    auto share = [&](const Ground& ground) {
        return static_cast<int>((ground & other._ground).count() * 100 / std::max<size_t>(1, (ground | other._ground).count()));
    };
    return std::max(share(_ground), share(_mirrored));
}
