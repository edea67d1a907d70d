#include "Engine/Effects/ScreenBlur.h"

#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(UIFullscreenBlur, Component, blurImage, objectsToHideOnCapture, downsample, blurIterations, ShowBlur, HideBlur)
COMPONENT(BlurredBackground, Component, rawBackground, Show, Hide)

namespace {
// How far each pass reaches.
constexpr float BlurKernel[] = {0, 1, 1, 2, 2, 3, 3};

TextureId NewTarget(Vector2 size) {
    return Textures::AddTarget(std::max(1, static_cast<int>(size.x)), std::max(1, static_cast<int>(size.y)));
}
}  // namespace

TextureId Screenshot::Take(Vector2 size, void (*draw)(DrawList&)) {
    Dispose();
    auto* renderer = Renderer::Current();
    if (!renderer)
        return TextureId::None;
    DrawList list;
    draw(list);
    _texture = NewTarget(size);
    renderer->DrawInto(_texture, list, World::Get().ScreenSize());
    return _texture;
}

TextureId Screenshot::TakeScreenShotAndBlur() {
    if (Take(World::Get().ScreenSize()) != TextureId::None)
        KawaseBlur::BlurTexture(_texture, 0.25f);
    return _texture;
}

void Screenshot::Dispose() { Textures::Remove(std::exchange(_texture, TextureId::None)); }

void KawaseBlur::BlurTexture(TextureId source, float downscaleFactor) {
    auto* renderer = Renderer::Current();
    if (!renderer)
        return;
    TextureId targets[] = {NewTarget(Textures::SizeOf(source) * downscaleFactor), NewTarget(Textures::SizeOf(source) * downscaleFactor)};
    renderer->Blur(source, targets[0], 1);
    for (float reach : BlurKernel) {
        renderer->Blur(targets[0], targets[1], reach + 0.5f);
        std::swap(targets[0], targets[1]);
    }
    // A breath of evening blue, once.
    renderer->Blur(targets[0], source, 0.5f, {212 / 255.0f, 226 / 255.0f, 250 / 255.0f, 1});
    for (auto target : targets)
        Textures::Remove(target);
}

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
    TextureId targets[] = {NewTarget(small), NewTarget(small)};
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

void BlurredBackground::Show() {
    if (!rawBackground)
        return;
    rawBackground->SetEnabled(false);
    rawBackground->texture = _screenshot.TakeScreenShotAndBlur();
    rawBackground->SetEnabled(rawBackground->texture != TextureId::None);
}

void BlurredBackground::Hide() {
    if (rawBackground) {
        rawBackground->texture = TextureId::None;
        rawBackground->SetEnabled(false);
    }
    _screenshot.Dispose();
}
