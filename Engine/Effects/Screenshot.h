#pragma once

#include "Engine/Graphics/Texture.h"
#include "Engine/Scene/DrawOrder.h"

// Takes a picture of the screen and keeps it as a texture until Dispose() is called or this object is destroyed.
class Screenshot {
public:
    Screenshot() = default;
    Screenshot(const Screenshot&) = delete;
    ~Screenshot() { Dispose(); }

    // Takes a picture of the whole screen, or of what `draw` adds to the list. Returns TextureId::None in a run without a window.
    TextureId Take(Vector2 size, void (*draw)(DrawList&) = &DrawOrder::Draw);
    TextureId Take(Vector2 size, SceneObject& only);  // only this object, at its place on the screen
    TextureId TakeScreenShotAndBlur();
    void Dispose();

    TextureId Texture() const { return _texture; }

private:
    TextureId Draw(Vector2 size, const DrawList& list);

    TextureId _texture = TextureId::None;
};
