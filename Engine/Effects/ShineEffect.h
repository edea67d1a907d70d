#pragma once

#include "Engine/Effects/ImageEffect.h"

// A band of light that moves across a picture. effectFactor is its position: 0 is left of the picture, 1 right of it.
class ShineEffect : public ImageEffect {
public:
    float width = 0.3f, brightness = 0.45f;  // as fractions of the object's width and of full white
    float slope = 0.4f;
    float duration = 0.8f, loopDelay = 2;
    bool loops = false, playOnStart = false;

    ShineEffect() { effectFactor = 0; }
    void Play(bool reset = true);
    void Stop(bool reset = true);

    bool IsVisible() const override { return effectFactor > 0 && effectFactor < 1; }
    void Change(QuadEffect& effect) const override;

private:
    void OnStarted() override;
    void OnUpdate() override;

    bool _isPlaying = false;
    float _pause = 0;
};
