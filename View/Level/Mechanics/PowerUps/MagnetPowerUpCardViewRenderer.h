#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Mechanics/PowerUps/PowerUpCardViewRenderer.h"

// View of a magnet with rings that spread from it. To pull a card of the table, the magnet leaves its own card and turns its arms towards
// the card of the table. Then lightning runs from both arms.
class MagnetPowerUpCardViewRenderer : public PowerUpCardViewRenderer {
public:
    Ref<SceneObject> iconHolder, firstArm, secondArm;
    Ref<CanvasGroup> imgCardFront;
    TemplateRef lineTemplate;
    std::vector<Ref<SceneObject>> magnetBalls;
    std::vector<Ref<AtlasImage>> circleImages;  // starting with the outermost

    Routine AnimateMagnet(Ref<CardViewRenderer> target, Ref<SceneObject> holder);
    void ShowPowerUpIcon() override;
    void ShowWaiting(float seconds) override;
};
