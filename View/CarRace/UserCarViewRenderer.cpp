#include "View/CarRace/UserCarViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(UserCarViewRenderer, Component, positionHolder, pointsLabel, rims, moveDuration)

void UserCarViewRenderer::UpdatePoints(int32_t points) {
    positionHolder->SetActive(points > 0);
    pointsLabel->SetText(std::to_string(points));
}

// Lets the car drive to a place in its lane, with turning wheels. It shows the points on the way, or none if they are 0.
Routine UserCarViewRenderer::DriveTo(Vector3 place, int32_t points) {
    UpdatePoints(points);
    _drive.Kill();
    bool isAtPlace = (place - Object().LocalPosition()).Length() <= 1;
    if (isAtPlace)
        co_return;

    auto drive = Tween::LocalMove(Object(), place, moveDuration).Ease(Ease::Linear);
    _drive = drive;  // a later call may replace _drive while this one waits

    constexpr float TurnsASecond = 1;
    for (auto& rim : rims) {
        Tween::KillAll(*rim);
        Tween::LocalRotate(rim, {0, 0, -360 * TurnsASecond * moveDuration}, moveDuration, RotateMode::AddLocal).Ease(Ease::Linear);
    }
    co_await drive;
}
