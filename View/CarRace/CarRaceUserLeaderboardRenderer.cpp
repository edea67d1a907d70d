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

// Shows a player and the player's car in this lane of the race. When the popup opens, the car is at its place at once. Later calls let it
// drive on, or let the car of a new player drive in.
void CarRaceUserLeaderboardRenderer::Show(const CarRaceLeaderboardUser& user, int position) {
    bool isFirstCall = !_wasShown;
    _wasShown = true;

    bool hasUser = user.userMsg.id != 0;
    bool isNewUser = user.userMsg.id != _userId;
    if (isNewUser)
        Clear();
    usernameHolder->SetActive(hasUser);
    positionHolder->SetActive(hasUser);
    _userId = user.userMsg.id;
    if (!hasUser)
        return;

    _position = position;
    int32_t previousPoints = _points;
    _points = user.points;
    const LeaderboardUser* rowData = &user;  // the row only accepts a pointer of exactly this type
    SetData(rowData);
    if (isNewUser)
        CreateCar();

    if (isFirstCall) {  // show the car at its place at once, without an animation
        _car->Object().SetLocalPosition(CalculateEndPosition());
        _car->UpdatePoints(_points);
        _car->Object().SetActive(!HasWonCup());
        finishPosition->SetActive(HasWonCup());
        return;
    }

    bool wasAtFinish = previousPoints >= CarRaceModel::Instance().TargetLevel();  // then the car has already arrived
    if (isNewUser || !wasAtFinish)
        _drive = StartRoutine(DriveToCurrentPosition(isNewUser));
}

void CarRaceUserLeaderboardRenderer::Clear() {
    _drive.Stop();
    if (_car)
        _car->Object().Destroy();
    finishPosition->SetActive(false);
    currentUserSprite->SetActive(false);
}

void CarRaceUserLeaderboardRenderer::CreateCar() {
    _car = SceneObject::FromTemplate(Compose("UI/HomeScreen/CarRace/Cars/UserCar_", Index + 1), track)->Get<UserCarViewRenderer>();
    _car->Object().SetLocalPosition(initialStart->LocalPosition());
}

// Returns the place of the car in its lane. The car drives the same distance for each won level.
Vector3 CarRaceUserLeaderboardRenderer::CalculateEndPosition() const {
    constexpr float WonLevelsToEnd = 15;
    float drivenPart = std::min(static_cast<float>(_points) / WonLevelsToEnd, 1.0f);
    auto start = startPosition->LocalPosition();
    auto end = endPosition->LocalPosition();
    return start + (end - start) * drivenPart;
}

// The first three players who win enough levels get a cup.
bool CarRaceUserLeaderboardRenderer::HasWonCup() const { return _position <= 3 && _points >= CarRaceModel::Instance().TargetLevel(); }

// Drives to the player's place. The car of a winner then leaves the lane, and a cup appears.
Routine CarRaceUserLeaderboardRenderer::DriveToCurrentPosition(bool isNewUser) {
    if (isNewUser)
        usernameHolder->SetLocalScale(0);
    co_await _car->DriveTo(CalculateEndPosition(), _points);
    if (isNewUser)
        TweenExtensions::DOFullScale(usernameHolder, Vector3::All(1.05f), 0.2f, 0.1f);
    if (!HasWonCup())
        co_return;

    co_await _car->DriveTo(escapePosition->LocalPosition(), /*points=*/0);  // 0 hides the points that the car shows

    auto& cup = finishPosition;
    cup->SetActive(true);
    cup->SetLocalScale(0);
    co_await Tween::Scale(cup, 1, 0.4f);
}

// Shows a medal for the first three places, but only to players who have won a level in this race.
void CarRaceUserLeaderboardRenderer::UpdatePositionImage(AtlasImage& image, int position) {
    bool hasMedal = position <= 3 && _points > 0;
    image.Object().SetActive(hasMedal);
    if (!hasMedal)
        return;

    image.SetSprite(Compose("medal_", position));
    trophyImage->SetSprite(Compose("trophy_", position));
}

// Shows the prize for this place.
void CarRaceUserLeaderboardRenderer::OnPositionClicked() {
    auto race = CarRaceModel::Instance().Record();
    auto* prize = race && _points > 0 ? race->GetRewardBasedOnPosition(_position) : nullptr;
    if (prize)
        RewardContainerTooltip::ShowDefaultTooltip(prize->rewards, *positionHolder, TooltipPosition::Left);
}
