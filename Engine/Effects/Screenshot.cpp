#include "Engine/Effects/Screenshot.h"

#include "Engine/Effects/KawaseBlur.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/World.h"

TextureId Screenshot::Take(Vector2 size, void (*draw)(DrawList&)) {
    DrawList list;
    if (Renderer::Current())
        draw(list);
    return Draw(size, list);
}

TextureId Screenshot::Take(Vector2 size, SceneObject& only) {
    DrawList list;
    if (Renderer::Current())
        DrawOrder::DrawOnly(only, list);
    return Draw(size, list);
}

TextureId Screenshot::Draw(Vector2 size, const DrawList& list) {
    Dispose();
    auto* renderer = Renderer::Current();
    if (!renderer)
        return TextureId::None;

    _texture = Textures::AddRenderTarget(size);
    renderer->DrawInto(_texture, list, World::Get().ScreenSize());
    return _texture;
}

TextureId Screenshot::TakeScreenShotAndBlur() {
    if (Take(World::Get().ScreenSize()) != TextureId::None)
        KawaseBlur::BlurTexture(_texture, 0.25f);
    return _texture;
}

void Screenshot::Dispose() { Textures::Remove(std::exchange(_texture, TextureId::None)); }
