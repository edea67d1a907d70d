#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

// Rings spread from the magnet. When it pulls a card it leaves its own, turns its arms towards that one, and lightning runs
// from both.
class MagnetPowerUpCardViewRenderer : public PowerUpCardViewRenderer {
public:
    Ref<SceneObject> iconHolder, firstArm, secondArm;
    Ref<CanvasGroup> imgCardFront;
    TemplateRef lineTemplate;
    std::vector<Ref<SceneObject>> magnetBalls;
    std::vector<Ref<AtlasImage>> circleImages;  // the outermost first

    Routine Pull(Ref<CardViewRenderer> card, Ref<SceneObject> holder);
    void ShowPowerUpIcon() override;
    void ShowWaiting(float seconds) override;
};
