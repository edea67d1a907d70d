#pragma once

#include "Records/Competitions/CarRaceMessages.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

class UserCarViewRenderer;

// A lane of the Toy Race: a player with a car. Each further call of Show() lets the car drive on from where it is. The first three cars
// that arrive leave the track and are replaced by a cup.
class CarRaceUserLeaderboardRenderer : public LeaderboardEntryRenderer {
public:
    Ref<SceneObject> usernameHolder, positionHolder;
    Ref<SceneObject> track;                       // cuts off a car that drives out of the lane
    Ref<SceneObject> startPosition, endPosition;  // places of the car at 0 points and at the end of the track
    Ref<SceneObject> initialStart, escapePosition;  // outside the visible part of the lane
    Ref<SceneObject> finishPosition;
    Ref<AtlasImage> trophyImage;

    // Empties the lane if the user has no id. The first call shows the car at its place at once. `user` must live until the next call.
    void Show(const CarRaceLeaderboardUser& user, int position);
    bool IsDriving() const { return _drive.IsRunning(); }

private:
    int Position() const override { return _position; }
    void UpdatePositionImage(AtlasImage& image, int position) override;
    void Clear();
    void CreateCar();
    Vector3 CalculateEndPosition() const;
    bool HasWonCup() const;
    Routine DriveToCurrentPosition(bool isNewUser);
    void OnPositionClicked();

    int _position = -1;
    int64_t _userId = 0;
    int32_t _points = 0;
    bool _wasShown = false;
    Ref<UserCarViewRenderer> _car;
    RunningRoutine _drive;
};
