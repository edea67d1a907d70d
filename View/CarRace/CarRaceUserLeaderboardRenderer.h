#pragma once

#include "Records/Competitions/CarRaceMessages.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

class UserCarViewRenderer;

// A lane of the Toy Race: who drives there, and how far the car is. When others are told it again, it drives on from where it
// was. Whoever has arrived among the first three leaves the road, and a cup takes the car's place.
class CarRaceUserLeaderboardRenderer : public LeaderboardEntryRenderer {
public:
    Ref<SceneObject> usernameHolder, positionHolder;
    Ref<SceneObject> track;                       // cuts off what drives away
    Ref<SceneObject> startPosition, endPosition;  // of a car that stands at 0 points, and at the finish
    Ref<SceneObject> initialStart, escapePosition;  // out of sight
    Ref<SceneObject> finishPosition;
    Ref<AtlasImage> trophyImage;

    // `user` must live until the next call; one without an id: the lane is empty. The first call puts the car where it was.
    void Show(const CarRaceLeaderboardUser& user, int position);
    bool IsDriving() const { return _drive.IsRunning(); }

private:
    int Position() const override { return _position; }
    void UpdatePositionImage(AtlasImage& image, int position) override;
    void Clear();
    void PutCar();
    Vector3 CalculateEndPosition() const;
    bool HasWonCup() const;
    Routine DriveOn(bool isNew);
    void OnPositionClicked();

    int _position = -1;
    int64_t _userId = 0;
    int32_t _points = 0;
    bool _isShown = false;
    Ref<UserCarViewRenderer> _car;
    RunningRoutine _drive;
};
