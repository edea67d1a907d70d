#pragma once

#include "Engine/Graphics/DrawList.h"
#include "Engine/Graphics/SpriteAtlas.h"

// Draws parts of one sprite. Parts are given in pixels of the whole picture from its
// lower left corner, as if its transparent edges had not been cut off.
class SpriteShape {
public:
    SpriteShape(DrawList& list, const Sprite& sprite, const Placement& place, uint32_t colour)
        : _list(list),
          _sprite(sprite),
          _place(place),
          _colour(colour) {}

    void AddSimple(const Rect& area) { AddPart(area, {{}, _sprite.size}); }
    // Keeps the size of the corners. Stretches the edges in one direction and the middle in both.
    void AddSliced(const Rect& area, float scale);
    // Repeats the sprite. If it has a border at the left or right, keeps its corners
    // instead, and repeats the edges in one direction and the middle in both.
    void AddTiled(const Rect& area, float scale);
    void AddFilled(const Rect& area, bool isVertical, bool fromEnd, float amount);
    void AddRadial(const Rect& area, float amount, int origin, bool isClockwise);

private:
    void AddWithRepeatedMiddle(const Rect& area, float scale);
    void AddPart(const Rect& area, const Rect& part);

    DrawList& _list;
    const Sprite& _sprite;
    const Placement& _place;
    uint32_t _colour;
};
