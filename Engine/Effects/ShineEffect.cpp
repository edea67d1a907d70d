#include "Engine/Effects/ShineEffect.h"

#include "Engine/Frame/Time.h"
#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <algorithm>

COMPONENT(ShineEffect, ImageEffect, width, brightness, slope, duration, loopDelay, loops, playOnStart)

void ShineEffect::OnStarted() {
    if (playOnStart)
        Play();
}

void ShineEffect::Play(bool reset) {
    if (reset)
        effectFactor = 0;
    _isPlaying = true;
    _pause = 0;
}

void ShineEffect::Stop(bool reset) {
    _isPlaying = false;
    if (reset)
        effectFactor = 0;
}

// Moves a band of light across the picture. If it loops, waits a while after each time.
void ShineEffect::OnUpdate() {
    if (!_isPlaying)
        return;
    _pause -= Time::Delta();
    if (_pause > 0)
        return;

    effectFactor += Time::Delta() / std::max(duration, 0.01f);
    if (effectFactor >= 1) {  // the band has left the picture
        _isPlaying = loops;
        _pause = loopDelay;
        effectFactor = loops ? 0 : 1;
    }
}

// Tells the shader where the band of light is.
void ShineEffect::Change(QuadEffect& effect) const {
    SetArea(effect);
    float reach = width + std::abs(slope) / 2;  // start and end with the whole band outside the picture
    effect.shine[0] = std::lerp(-reach, 1 + reach, effectFactor);
    effect.shine[1] = width;
    effect.shine[2] = brightness;
    effect.shine[3] = slope;
}
