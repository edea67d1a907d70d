#pragma once

#include "Drawing.h"

// How many pixels at its borders a sprite's file repeats, so that it doesn't mix with its neighbours when it is scaled.
constexpr int Edge = 2;

// Names the content too: a file that exists need not be made again.
std::string FileNameOf(const Sprite& sprite);

// Returns how many were missing. They are kept in the cache too.
int WriteMissingFiles(const std::vector<Sprite>& sprites, const Drawing& drawing, const Path& cache, const Path& folder);
void RemoveOtherFiles(const std::vector<Sprite>& sprites, const Path& folder);
