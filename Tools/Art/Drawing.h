#pragma once

#include "Sprites.h"

// Draws SVG sprites as pixels with rsvg-convert, and caches the results.
class Drawing {
public:
    Drawing(const Path& source, const Path& cache);

    // Draws the sprites that aren't in the cache, using all cores. Sets the sizes of all sprites.
    void DrawMissing(std::vector<Sprite>& sprites);

    // Returns the pixels of a drawn sprite without its empty edges: four bytes each, with premultiplied alpha.
    std::vector<uint8_t> PixelsOf(const Sprite& sprite) const;

    // Saves the whole picture, including its empty edges.
    void SavePng(const Sprite& sprite, const Path& path) const;

private:
    Path CachedFile(const Sprite& sprite) const;
    bool ReadCachedSizes(Sprite& sprite) const;
    void Draw(const Sprite& sprite, const Path& folder) const;

    Path _source, _cache;
};
