#pragma once

#include "Engine/Text/Label.h"
#include "Features/CarRace/CarRaceModel.h"
#include "View/Popup/Popup.h"

class CarRaceUserLeaderboardRenderer;

// The road of the Toy Race. The cars stand where the player saw them last, then drive to where they are now. While the race
// runs, its button plays the next level; once it is over and all have stopped, it collects, and nothing else closes the popup.
class CarRaceEventLeaderboardPopup : public Popup {
public:
    std::vector<Ref<CarRaceUserLeaderboardRenderer>> userRenderers;
    Ref<SceneObject> btnClose, claimButtonHolder, loadingCircle;
    Ref<Label> claimButtonTitle, timeLabel, descriptionLabel;

    static Ref<CarRaceEventLeaderboardPopup> Show();

private:
    bool HasContent() const override { return _record != nullptr; }
    void OnStart() override;
    void OnSecond();
    Routine Load();
    void ShowLanes(CarRaceModel::Lanes lanes);
    bool IsDriving() const;
    bool IsResult() const;
    void OnBtnClaimedClicked();

    std::shared_ptr<const CompetitionRecord> _record;  // of the race that is shown
    CarRaceModel::Lanes _lanes;
    RunningRoutine _loading;
    bool _isResultLoaded = false;
};
