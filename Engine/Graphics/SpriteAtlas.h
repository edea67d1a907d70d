#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Vector.h"

#include <string_view>

// A picture that is shipped with the game. Its transparent edges have been cut off: `size` is the whole picture, `drawn` is what is left.
struct Sprite {
    TextureId texture = TextureId::None;
    Rect texels;  // its place in the texture
    Rect drawn;  // where the visible part lies in the whole picture, from its lower left corner
    Vector2 size;  // of the whole picture
    float left = 0, top = 0, right = 0, bottom = 0;  // borders that keep their size when the picture is stretched
};

// All sprites by name. Each is loaded when it is first drawn.
class SpriteAtlas {
public:
    // Reads atlas.json in this folder and adds its sprites to the known ones. A sprite with a known name replaces the old one.
    static void Open(const std::string& folder);
    static const Sprite* Find(std::string_view name);  // null when there is none
};
