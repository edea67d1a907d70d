#pragma once

#include "Files.h"

#include <vector>

// One SVG file, and the size of its picture once it has been drawn.
struct Sprite {
    std::string name, subject;
    Path path;
    std::string key;  // a hash of everything that affects the picture

    int width = 0, height = 0;            // of the whole picture
    int left = 0, top = 0;                // empty pixels that were cut off there
    int drawnWidth = 0, drawnHeight = 0;  // without the empty edges
};

// Returns all sprites below the folder, by subject and name. Throws if two have the same name, or if one uses a recipe that doesn't exist:
// rsvg-convert would silently leave out that piece.
std::vector<Sprite> FindSprites(const Path& folder);
