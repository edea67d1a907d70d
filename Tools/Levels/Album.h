#pragma once

#include "Figures.h"

#include <string>
#include <vector>

// Pages of thirty levels in the order of the journey, each as a player finds it, with its figures: for whoever wants to see
// whether they are worth playing, and differ from each other.
namespace Album {
// One picture of each level, and the pages as SVG files that show them.
void Make(const std::string& folder, const std::vector<Figures>& levels, const FiguresFile& measured);
}  // namespace Album
