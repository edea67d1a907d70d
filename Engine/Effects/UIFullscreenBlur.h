#pragma once

#include "Engine/Images/RawImage.h"

// Puts a blurred screenshot behind a page. The screenshot is taken at the end of the frame, while objectsToHideOnCapture are hidden. Then
// blurImage has alpha 0, so that the caller can fade it in.
class UIFullscreenBlur : public Component {
public:
    Ref<RawImage> blurImage;
    std::vector<Ref<SceneObject>> objectsToHideOnCapture;
    int downsample = 4;
    int blurIterations = 3;

    void ShowBlur();
    void HideBlur();
    bool IsAnimating() const { return _isAnimating; }  // true from ShowBlur() until the screenshot is ready

private:
    void OnCreated() override { HideBlur(); }
    Routine Capture();
    void ShowBlurredScreenshot();
    void OnDestroyed() override { Release(); }
    void OnDisabled() override { _isAnimating = false; }
    void Release();

    TextureId _blurred = TextureId::None;
    bool _isAnimating = false;
};
