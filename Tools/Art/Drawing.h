#pragma once

#include "Sprites.h"

// Turns sprites into pixels, with rsvg-convert, and remembers them in the cache.
class Drawing {
public:
    Drawing(const Path& source, const Path& cache);

    // Draws what the cache doesn't have yet, on all cores, and fills in the measures of all.
    void DrawMissing(std::vector<Sprite>& sprites);

    // The pixels of a drawn sprite without its empty edges, four bytes each, multiplied by their alpha.
    std::vector<uint8_t> PixelsOf(const Sprite& sprite) const;

    // The whole picture, with its empty edges.
    void SavePng(const Sprite& sprite, const Path& path) const;

private:
    Path CachedFile(const Sprite& sprite) const;
    bool ReadMeasures(Sprite& sprite) const;
    void Draw(const Sprite& sprite, const Path& folder) const;

    Path _source, _cache;
};
