#pragma once

#include "Figures.h"

#include <string>
#include <vector>

// Draws each level as a player first sees it, with its figures, on pages of thirty levels in the order of the journey. Use the pages to
// check that levels look interesting and differ from each other.
namespace Album {
// Saves a picture of each level, and the pages as SVG files.
void Make(const std::string& folder, const std::vector<Figures>& levels, const FiguresFile& measured);
}  // namespace Album
