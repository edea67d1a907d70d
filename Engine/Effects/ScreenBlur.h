#pragma once

#include "Engine/Images/RawImage.h"

// A picture of the screen, held until it is disposed of.
class Screenshot {
public:
    Screenshot() = default;
    Screenshot(const Screenshot&) = delete;
    ~Screenshot() { Dispose(); }

    // Everything that is to be seen now, or a part of it. In a run without a window there is no picture: TextureId::None.
    TextureId Take(Vector2 size, void (*draw)(DrawList&) = &DrawOrder::Draw);
    TextureId TakeScreenShotAndBlur();
    void Dispose();

    TextureId Texture() const { return _texture; }

private:
    TextureId _texture = TextureId::None;
};

class KawaseBlur {
public:
    // Blurs a target in place, by way of smaller copies.
    static void BlurTexture(TextureId source, float downscaleFactor);
};

// Puts a blurred picture of the screen behind a page: the frame as it was drawn, without what is told to hide.
class UIFullscreenBlur : public Component {
public:
    Ref<RawImage> blurImage;
    std::vector<Ref<SceneObject>> objectsToHideOnCapture;
    int downsample = 4;
    int blurIterations = 3;

    void ShowBlur();
    void HideBlur();
    bool IsAnimating() const { return _isAnimating; }  // until the picture is there

private:
    void OnCreated() override { HideBlur(); }
    Routine Capture();
    void OnDestroyed() override { Release(); }
    void OnDisabled() override { _isAnimating = false; }
    void Release();

    TextureId _blurred = TextureId::None;
    bool _isAnimating = false;
};

// The same at once, for a background of its own.
class BlurredBackground : public Component {
public:
    Ref<RawImage> rawBackground;

    void Show();
    void Hide();

private:
    void OnCreated() override { Hide(); }

    Screenshot _screenshot;
};
