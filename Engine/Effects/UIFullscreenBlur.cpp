#include "Engine/Effects/UIFullscreenBlur.h"

#include "Engine/Effects/Screenshot.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(UIFullscreenBlur, Component, blurImage, objectsToHideOnCapture, downsample, blurIterations, ShowBlur, HideBlur)

void UIFullscreenBlur::ShowBlur() {
    if (_isAnimating)
        return;
    _isAnimating = true;
    StartRoutine(Capture());
}

// Takes the screenshot at the end of the frame. Hides the objects that must not be in it until then.
Routine UIFullscreenBlur::Capture() {
    Finally endAnimation([this] { _isAnimating = false; });
    if (blurImage)
        blurImage->SetEnabled(false);

    std::vector<Ref<SceneObject>> hiddenObjects;
    for (auto& object : objectsToHideOnCapture)
        if (object && object->IsActiveSelf()) {
            object->SetActive(false);
            hiddenObjects.push_back(object);
        }
    Finally showObjects([&hiddenObjects] {
        for (auto& object : hiddenObjects)
            if (object)
                object->SetActive(true);
    });
    co_await FrameDrawn();
    ShowBlurredScreenshot();
}

// Blurs a smaller copy of the screenshot, which is faster, and shows it with alpha 0, so that the caller can fade it in.
void UIFullscreenBlur::ShowBlurredScreenshot() {
    Vector2 screenSize = World::Get().ScreenSize();
    Screenshot screenshot;
    auto* renderer = Renderer::Current();
    if (!renderer || screenshot.Take(screenSize) == TextureId::None)
        return;

    Release();
    int scale = std::max(downsample, 1);
    Vector2 smallSize = screenSize / static_cast<float>(scale);
    TextureId blurred = Textures::AddRenderTarget(smallSize), other = Textures::AddRenderTarget(smallSize);

    // Blur() mixes pixels at a certain distance. The first call makes the screenshot smaller, and the distance suits the scale. Then each
    // round mixes pixels that are further away, so that the picture becomes softer.
    renderer->Blur(screenshot.Texture(), blurred, /*spread=*/scale / 4.0f);
    for (int round = 1; round <= blurIterations; ++round) {
        auto spread = static_cast<float>(round);
        renderer->Blur(blurred, other, spread);
        renderer->Blur(other, blurred, spread);
    }
    Textures::Remove(other);
    _blurred = blurred;

    if (blurImage) {
        blurImage->texture = _blurred;
        blurImage->SetAlpha(0);
        blurImage->SetEnabled(true);
    }
}

void UIFullscreenBlur::HideBlur() {
    if (blurImage)
        blurImage->SetEnabled(false);
    Release();
}

void UIFullscreenBlur::Release() {
    if (blurImage && blurImage->texture == _blurred)
        blurImage->texture = TextureId::None;
    Textures::Remove(std::exchange(_blurred, TextureId::None));
}
