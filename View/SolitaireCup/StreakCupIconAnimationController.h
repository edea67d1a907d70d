#pragma once

#include "Engine/Effects/ShineEffect.h"
#include "Engine/Particles/Particles.h"

// Animates the icon of the Button Jar: every few seconds the jar gleams, and stars rise from it.
class StreakCupIconAnimationController : public Component {
public:
    Ref<Particles> perfumeParticles;
    std::vector<Ref<ShineEffect>> shinies;
    float pause = 6;

    void StartParticle() { perfumeParticles->Play(); }
    void StartShiny();

private:
    void OnEnabled() override;
};
