#pragma once

#include "Drawing.h"

struct PlacedSprite {
    const Sprite* sprite;
    int x, y;  // of its upper left corner
};

struct Page {
    std::string subject;
    int number = 0;  // within its subject
    int width = 0, height = 0;
    std::vector<PlacedSprite> sprites;

    // Names the content too: a page whose file exists need not be made again.
    std::string FileName() const;
};

// Finds a place for every sprite. No page mixes subjects, since those are loaded at different times.
std::vector<Page> LayOut(const std::vector<Sprite>& sprites);

// Returns how many were missing.
int WriteMissingPages(const std::vector<Page>& pages, const Drawing& drawing, const Path& folder);
void RemoveOtherPages(const std::vector<Page>& pages, const Path& folder);
