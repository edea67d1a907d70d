#pragma once

#include "Engine/Text/Label.h"
#include "Features/CarRace/CarRaceModel.h"
#include "View/Popup/Popup.h"

class CarRaceUserLeaderboardRenderer;

// The race track of the Toy Race. The cars begin where the player last saw them, then drive to their current places.
// During the race the button starts the next level. Once the race is over and all cars have stopped, the button
// collects the prize, and the popup can't be closed otherwise.
class CarRaceEventLeaderboardPopup : public Popup {
public:
    std::vector<Ref<CarRaceUserLeaderboardRenderer>> userRenderers;
    Ref<SceneObject> btnClose, claimButtonHolder, loadingCircle;
    Ref<Label> claimButtonTitle, timeLabel, descriptionLabel;

    static Ref<CarRaceEventLeaderboardPopup> Show();

private:
    bool HasContent() const override { return _record != nullptr; }
    void OnStart() override;
    void OnSecondPassed();
    Routine Load();
    void ShowLanes(CarRaceModel::Lanes lanes);
    bool IsDriving() const;
    bool HasUnconfirmedResult() const;
    void ShowClaimButton();
    void OnBtnClaimedClicked();

    std::shared_ptr<const CompetitionRecord> _record;  // the race that is shown
    CarRaceModel::Lanes _lanes;
    RunningRoutine _loading;
    bool _isPrizeButtonShown = false;
};
