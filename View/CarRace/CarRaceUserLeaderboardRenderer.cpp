#include "View/CarRace/CarRaceUserLeaderboardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Utility/Log.h"
#include "View/CarRace/UserCarViewRenderer.h"
#include "View/Tooltips/RewardContainerTooltip.h"

#include <algorithm>

COMPONENT(CarRaceUserLeaderboardRenderer, LeaderboardEntryRenderer, usernameHolder, positionHolder, track, startPosition, endPosition,
          initialStart, escapePosition, finishPosition, trophyImage, OnPositionClicked)

void CarRaceUserLeaderboardRenderer::Show(const CarRaceLeaderboardUser& user, int position) {
    bool isFirst = !std::exchange(_isShown, true);
    bool hasUser = user.userMsg.id != 0, isNew = user.userMsg.id != _userId;
    if (isNew)
        Clear();
    usernameHolder->SetActive(hasUser);
    positionHolder->SetActive(hasUser);
    _userId = user.userMsg.id;
    if (!hasUser)
        return;
    _position = position;
    int32_t before = std::exchange(_points, user.points);
    SetData(static_cast<const LeaderboardUser*>(&user));
    if (isNew)
        PutCar();
    if (isFirst) {
        _car->Object().SetLocalPosition(CalculateEndPosition());
        _car->UpdatePoints(_points);
        _car->Object().SetActive(!HasWonCup());
        finishPosition->SetActive(HasWonCup());
    } else if (isNew || before < CarRaceModel::Instance().TargetLevel()) {
        _drive = StartRoutine(DriveOn(isNew));
    }
}

void CarRaceUserLeaderboardRenderer::Clear() {
    _drive.Stop();
    if (_car)
        _car->Object().Destroy();
    finishPosition->SetActive(false);
    currentUserSprite->SetActive(false);
}

void CarRaceUserLeaderboardRenderer::PutCar() {
    _car = SceneObject::FromTemplate(Compose("UI/HomeScreen/CarRace/Cars/UserCar_", Index + 1), track)->Get<UserCarViewRenderer>();
    _car->Object().SetLocalPosition(initialStart->LocalPosition());
}

// The track is 15 won levels long.
Vector3 CarRaceUserLeaderboardRenderer::CalculateEndPosition() const {
    constexpr float Steps = 15;
    auto start = startPosition->LocalPosition(), end = endPosition->LocalPosition();
    return start + (end - start) * std::min(static_cast<float>(_points) / Steps, 1.0f);
}

bool CarRaceUserLeaderboardRenderer::HasWonCup() const { return _position <= 3 && _points >= CarRaceModel::Instance().TargetLevel(); }

Routine CarRaceUserLeaderboardRenderer::DriveOn(bool isNew) {
    if (isNew)
        usernameHolder->SetLocalScale(0);
    co_await _car->DriveTo(CalculateEndPosition(), _points);
    if (isNew)
        TweenExtensions::DOFullScale(usernameHolder, Vector3::All(1.05f), 0.2f, 0.1f);
    if (!HasWonCup())
        co_return;
    co_await _car->DriveTo(escapePosition->LocalPosition(), 0);
    finishPosition->SetActive(true);
    finishPosition->SetLocalScale(0);
    co_await Tween::Scale(finishPosition, 1, 0.4f);
}

void CarRaceUserLeaderboardRenderer::UpdatePositionImage(AtlasImage& image, int position) {
    bool hasMedal = position <= 3 && _points > 0;
    image.Object().SetActive(hasMedal);
    if (!hasMedal)
        return;
    image.SetSprite(Compose("medal_", position));
    trophyImage->SetSprite(Compose("trophy_", position));
}

void CarRaceUserLeaderboardRenderer::OnPositionClicked() {
    auto race = CarRaceModel::Instance().Record();
    auto* prize = race && _points > 0 ? race->GetRewardBasedOnPosition(_position) : nullptr;
    if (prize)
        RewardContainerTooltip::ShowDefaultTooltip(prize->rewards, *positionHolder, TooltipPosition::Left);
}
