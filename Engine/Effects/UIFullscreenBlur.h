#pragma once

#include "Engine/Images/RawImage.h"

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
