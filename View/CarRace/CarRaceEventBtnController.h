#pragma once

#include "View/Competitions/MatchedCompetitionIcon.h"

// The icon of the Toy Race on the home screen: a car between two flags, which flashes its lights.
class CarRaceEventBtnController : public MatchedCompetitionIcon {
public:
    Ref<SceneObject> leftFlag, rightFlag;
    Ref<AtlasImage> lights;

private:
    void OnStarted() override;
    Routine Idle();
    MatchedCompetition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Ref<Popup> OpenSearch() override;
};
