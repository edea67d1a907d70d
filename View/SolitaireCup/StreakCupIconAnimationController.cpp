#include "View/SolitaireCup/StreakCupIconAnimationController.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(StreakCupIconAnimationController, Component, perfumeParticles, shinies, pause)

void StreakCupIconAnimationController::StartShiny() {
    for (auto& shiny : shinies)
        shiny->Play();
}

void StreakCupIconAnimationController::OnEnabled() {
    StartRoutine([this]() -> Routine {
        while (true) {
            co_await Seconds(pause);
            StartShiny();
            StartParticle();
        }
    });
}
