#pragma once

#include "Engine/Effects/ImageEffect.h"

// A band of light that sweeps across. Its factor is the band's place: 0 before the left edge, 1 behind the right one.
class ShineEffect : public ImageEffect {
public:
    float width = 0.3f, brightness = 0.45f;  // of the object's width; of white
    float slope = 0.4f;
    float duration = 0.8f, loopDelay = 2;
    bool loops = false, playOnStart = false;

    ShineEffect() { effectFactor = 0; }
    void Play(bool reset = true);
    void Stop(bool reset = true);
    bool IsPlaying() const { return _isPlaying; }

    bool IsVisible() const override { return effectFactor > 0 && effectFactor < 1; }
    void Change(QuadEffect& effect) const override;

private:
    void OnStarted() override;
    void OnUpdate() override;
    void PlayFromStart() { Play(); }

    bool _isPlaying = false;
    float _pause = 0;
};
