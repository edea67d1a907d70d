#include "View/Level/Mechanics/PowerUps/MagnetPowerUpElectricityLine.h"

#include "Engine/Frame/Time.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/VectorExtensions.h"
#include "View/Level/Cards/CardViewRenderer.h"

COMPONENT(MagnetPowerUpElectricityLine, Component, mainParticle)

void MagnetPowerUpElectricityLine::Connect(Ref<SceneObject> arm, Ref<CardViewRenderer> card, bool isLeft) {
    _magnetArm = arm;
    _targetCard = card;
    _isLeft = isLeft;
    UpdatePosition();
}

// Draws the lightning from an arm of the magnet to the same side of the card. Both may be moving.
void MagnetPowerUpElectricityLine::UpdatePosition() {
    if (!_magnetArm || !_targetCard)
        return;

    auto start = _magnetArm->Position();
    auto end = PanelRectExtensions::GetWorldPositionOnRect(_targetCard->Object(), {_isLeft ? 0.2f : 0.8f, 0.5f});
    float length = (end - start).Length();
    Object().SetPosition(start);
    if (length < 0.01f)
        return;
    Object().SetRotation(Quaternion::Of({0, 0, Vector3Extensions::AngleBetweenVector2(start, end) - 90}));

    // Short lightning keeps its full width. It is mirrored again and again, so that it seems to flicker.
    _secondsShown += Time::Delta();
    bool isMirrored = std::fmod(_secondsShown, 0.12f) >= 0.06f;
    float scale = length / mainParticle->Size().y;
    float width = std::max(1.0f, scale);
    mainParticle->SetLocalScale({isMirrored ? -width : width, scale, 1});
}
