#pragma once

#include "Engine/Scene/SceneObject.h"

class CardViewRenderer;

// Lightning between an arm of the magnet and the card that the magnet pulls. Follows both when they move.
class MagnetPowerUpElectricityLine : public Component {
public:
    Ref<SceneObject> mainParticle;  // its pivot is at the arm

    void Connect(Ref<SceneObject> arm, Ref<CardViewRenderer> card, bool isLeft);

private:
    void OnLateUpdate() override { UpdatePosition(); }
    void UpdatePosition();

    Ref<SceneObject> _magnetArm;
    Ref<CardViewRenderer> _targetCard;
    bool _isLeft = false;
    float _secondsShown = 0;
};
