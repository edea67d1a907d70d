#pragma once

#include "Engine/Graphics/Texture.h"
#include "Engine/Scene/Graphic.h"

// Shows any texture, stretched to its object's rectangle. Without a texture, shows a plain coloured rectangle.
class RawImage : public Graphic {
public:
    TextureId texture = TextureId::None;

    void OnDraw(DrawList& list, float alpha) override;
};
