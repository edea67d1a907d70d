#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

// A magnet with rings that spread from it. To pull a card, it leaves its own card and turns its arms towards the other one. Then lightning
// runs from both arms.
class MagnetPowerUpCardViewRenderer : public PowerUpCardViewRenderer {
public:
    Ref<SceneObject> iconHolder, firstArm, secondArm;
    Ref<CanvasGroup> imgCardFront;
    TemplateRef lineTemplate;
    std::vector<Ref<SceneObject>> magnetBalls;
    std::vector<Ref<AtlasImage>> circleImages;  // starting with the outermost

    Routine Pull(Ref<CardViewRenderer> card, Ref<SceneObject> holder);
    void ShowPowerUpIcon() override;
    void ShowWaiting(float seconds) override;
};
