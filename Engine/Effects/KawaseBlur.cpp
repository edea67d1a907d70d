#include "Engine/Effects/KawaseBlur.h"

#include "Engine/Graphics/Renderer.h"

// For each blur pass, the distance between a pixel and its samples, in pixels.
constexpr float BlurKernel[] = {0, 1, 1, 2, 2, 3, 3};

// Blurs a texture. Copies it to a smaller one, which is faster to blur, blurs this copy several times, and copies it back.
void KawaseBlur::BlurTexture(TextureId source, float downscaleFactor) {
    auto* renderer = Renderer::Current();
    if (!renderer)
        return;

    Vector2 smallSize = Textures::SizeOf(source) * downscaleFactor;
    TextureId from = Textures::AddRenderTarget(smallSize), to = Textures::AddRenderTarget(smallSize);
    renderer->Blur(source, from, 1);
    for (float distance : BlurKernel) {
        renderer->Blur(from, to, distance + 0.5f);
        std::swap(from, to);
    }

    // Tint the result slightly blue in the last pass.
    renderer->Blur(from, source, 0.5f, {212 / 255.0f, 226 / 255.0f, 250 / 255.0f, 1});
    Textures::Remove(from);
    Textures::Remove(to);
}
