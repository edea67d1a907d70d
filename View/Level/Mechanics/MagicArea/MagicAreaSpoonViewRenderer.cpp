#include "View/Level/Mechanics/MagicArea/MagicAreaSpoonViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(MagicAreaSpoonViewRenderer, Component, wayBack, spoon, spice)

Routine MagicAreaSpoonViewRenderer::Work() {
    AudioManager::Instance().PlaySfx("Level/spoon_spice_shake");
    Tween::KillAll(*spice);
    spice->SetAlpha(1);
    spoon->SetLocalRotation({});
    co_await Seconds(0.2);
    TweenExtensions::DOSafeFade(spice, 0, 0.7f);
    co_await Tween::ShakeRotation(spoon, {0, 0, 12}, 0.9f, {.swings = 10, .randomness = 0});
}
