#pragma once

#include "Engine/Graphics/Texture.h"
#include "Engine/Scene/DrawOrder.h"

// A picture of the screen, held until it is disposed of.
class Screenshot {
public:
    Screenshot() = default;
    Screenshot(const Screenshot&) = delete;
    ~Screenshot() { Dispose(); }

    // Everything that is to be seen now, or a part of it. In a run without a window there is no picture: TextureId::None.
    TextureId Take(Vector2 size, void (*draw)(DrawList&) = &DrawOrder::Draw);
    TextureId Take(Vector2 size, SceneObject& only);  // where it lies on the screen
    TextureId TakeScreenShotAndBlur();
    void Dispose();

    TextureId Texture() const { return _texture; }

private:
    TextureId Draw(Vector2 size, const DrawList& list);

    TextureId _texture = TextureId::None;
};
