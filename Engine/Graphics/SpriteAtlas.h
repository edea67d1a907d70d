#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Vector.h"

#include <string_view>

// A picture that ships with the game. Its empty edges were cut off: `drawn` is what is left of `size`.
struct Sprite {
    TextureId texture = TextureId::None;
    Rect texels;   // in the texture
    Rect drawn;    // in the whole picture, from its lower left corner
    Vector2 size;  // of the whole picture
    float left = 0, top = 0, right = 0, bottom = 0;  // what keeps its size when the picture is stretched
};

// All sprites by name. Each is loaded when it is first drawn.
class SpriteAtlas {
public:
    // Reads atlas.json in this folder, in addition to what is known.
    static void Open(const std::string& folder);
    static const Sprite* Find(std::string_view name);  // null when there is none
};
