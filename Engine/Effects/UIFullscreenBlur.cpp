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

Routine UIFullscreenBlur::Capture() {
    Finally done([this] { _isAnimating = false; });
    if (blurImage)
        blurImage->SetEnabled(false);
    std::vector<Ref<SceneObject>> hidden;
    for (auto& object : objectsToHideOnCapture)
        if (object && object->IsActiveSelf()) {
            object->SetActive(false);
            hidden.push_back(object);
        }
    Finally showAgain([&hidden] {
        for (auto& object : hidden)
            if (object)
                object->SetActive(true);
    });
    co_await FrameDrawn();

    Vector2 screen = World::Get().ScreenSize();
    Screenshot shot;
    auto* renderer = Renderer::Current();
    if (!renderer || shot.Take(screen) == TextureId::None)
        co_return;

    Release();
    Vector2 small = screen / static_cast<float>(std::max(downsample, 1));
    TextureId targets[] = {Textures::AddTarget(small), Textures::AddTarget(small)};
    renderer->Blur(shot.Texture(), targets[0], std::max(downsample, 1) / 4.0f);
    for (int i = 1; i <= blurIterations; ++i) {
        renderer->Blur(targets[0], targets[1], static_cast<float>(i));
        renderer->Blur(targets[1], targets[0], static_cast<float>(i));
    }
    Textures::Remove(targets[1]);
    _blurred = targets[0];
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
