#pragma once

#include "Files.h"

#include <vector>

// One SVG file, and the size of its picture once it has been drawn.
struct Sprite {
    std::string name, subject;
    Path path;
    std::string key;  // a hash of everything that affects the picture

    int width = 0, height = 0;            // of the whole picture
    int left = 0, top = 0;                // empty pixels that were cut off at the left and the top
    int drawnWidth = 0, drawnHeight = 0;  // without the empty edges
};

// Returns all sprites below the folder, sorted by subject and name. Throws if two sprites have the same name, or if a sprite uses a filter
// or shape that recipes.svg and ranks.svg don't have: rsvg-convert would silently leave out that part.
std::vector<Sprite> FindSprites(const Path& folder);
