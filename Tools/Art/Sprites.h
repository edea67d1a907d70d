#pragma once

#include "Files.h"

#include <vector>

// One SVG file, and the measures of its picture once it has been drawn.
struct Sprite {
    std::string name, subject;
    Path path;
    std::string key;  // changes with everything that changes the picture

    int width = 0, height = 0;            // of the whole picture
    int left = 0, top = 0;                // empty pixels cut off there
    int drawnWidth = 0, drawnHeight = 0;  // of what is left
};

// All sprites below the folder, by subject and name. Throws when two share a name, or when one uses a recipe that
// does not exist: rsvg-convert would leave out that piece without a word.
std::vector<Sprite> FindSprites(const Path& folder);
