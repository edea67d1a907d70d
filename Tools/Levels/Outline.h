#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

#include <bitset>
#include <vector>

// The area that the cards of a board cover, which is what players recognise a level by.
class Outline {
public:
    explicit Outline(const std::vector<CardSettingsInfo>& cards);

    // Returns the percentage of the area covered by either board that both cover. Also compares the mirror image, and returns the higher
    // value.
    int PercentCommonTo(const Outline& other) const;

private:
    static constexpr int Columns = 48, Rows = 56;
    static constexpr float Step = 16;  // size of a column and a row in table units
    using Ground = std::bitset<Columns * Rows>;

    Ground _ground, _mirrored;
};
