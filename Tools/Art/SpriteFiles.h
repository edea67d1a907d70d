#pragma once

#include "Drawing.h"

// The file of a sprite repeats this many pixels at each border, so that the sprite doesn't mix with its neighbours when it is scaled.
constexpr int Edge = 2;

// The name contains a hash of the content, so an existing file never has to be made again.
std::string FileNameOf(const Sprite& sprite);

// Writes the files that are missing in `folder`, and returns their number. `cache` keeps a copy of each.
int WriteMissingFiles(const std::vector<Sprite>& sprites, const Drawing& drawing, const Path& cache, const Path& folder);
void RemoveOtherFiles(const std::vector<Sprite>& sprites, const Path& folder);
