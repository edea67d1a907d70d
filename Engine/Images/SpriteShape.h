#pragma once

#include "Engine/Graphics/DrawList.h"
#include "Engine/Graphics/SpriteAtlas.h"

// Draws parts of one sprite. Parts are given in the whole picture's pixels, from its lower left corner, and know nothing
// of the edges that were cut off.
class SpriteShape {
public:
    SpriteShape(DrawList& list, const Sprite& sprite, const Placement& place, uint32_t colour)
        : _list(list),
          _sprite(sprite),
          _place(place),
          _colour(colour) {}

    void AddSimple(const Rect& area) { AddPart(area, {{}, _sprite.size}); }
    // Corners keep their size, edges are stretched along, the middle both ways.
    void AddSliced(const Rect& area, float scale);
    // Over and over. A sprite with borders to its left and right keeps its corners: edges repeat along, the middle both ways.
    void AddTiled(const Rect& area, float scale);
    void AddFilled(const Rect& area, bool isVertical, bool fromEnd, float amount);
    void AddRadial(const Rect& area, float amount, int origin, bool isClockwise);

private:
    void AddRepeated(const Rect& area, float scale);
    void AddPart(const Rect& area, const Rect& part);

    DrawList& _list;
    const Sprite& _sprite;
    const Placement& _place;
    uint32_t _colour;
};
