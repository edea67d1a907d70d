#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

#include <bitset>
#include <vector>

// The ground that a board's cards cover: what one recognises it by.
class Outline {
public:
    explicit Outline(const std::vector<CardSettingsInfo>& cards);

    // Of the ground that both cover together, how many percent are common to both? Also mirrored: whichever is more.
    int PercentCommonTo(const Outline& other) const;

private:
    static constexpr int Columns = 48, Rows = 56;
    static constexpr float Step = 16;  // of the table, for each column and row
    using Ground = std::bitset<Columns * Rows>;

    Ground _ground, _mirrored;
};
