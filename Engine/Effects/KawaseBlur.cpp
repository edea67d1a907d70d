#include "Engine/Effects/KawaseBlur.h"

#include "Engine/Graphics/Renderer.h"

// For each blur pass, the distance between a pixel and its samples, in pixels.
constexpr float BlurKernel[] = {0, 1, 1, 2, 2, 3, 3};

void KawaseBlur::BlurTexture(TextureId source, float downscaleFactor) {
    auto* renderer = Renderer::Current();
    if (!renderer)
        return;
    TextureId targets[] = {Textures::AddTarget(Textures::SizeOf(source) * downscaleFactor),
                           Textures::AddTarget(Textures::SizeOf(source) * downscaleFactor)};
    renderer->Blur(source, targets[0], 1);
    for (float reach : BlurKernel) {
        renderer->Blur(targets[0], targets[1], reach + 0.5f);
        std::swap(targets[0], targets[1]);
    }
    // Tint the result slightly blue in the last pass.
    renderer->Blur(targets[0], source, 0.5f, {212 / 255.0f, 226 / 255.0f, 250 / 255.0f, 1});
    for (auto target : targets)
        Textures::Remove(target);
}
