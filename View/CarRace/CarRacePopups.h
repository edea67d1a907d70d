/*
 * Declares the two popups that lead into the race, the invitation and the search for opponents.
 * Each is opened with its static Show() and adapts a shared base class through private overrides.
 */
#pragma once

#include "View/Competitions/MatchedInvitation.h"
#include "View/Competitions/MatchmakingPopup.h"

class UserCarViewRenderer;
class UserProfileComponent;

class JoinCarRaceEventPopup : public MatchedInvitation {
public:
    static Ref<JoinCarRaceEventPopup> Show();

private:
    void OnStart() override;
    void OpenLeaderboard() override;
};

// Searches for opponents: a car drives along, then the pictures of the other players appear.
class CarRaceMatchmakingPopup : public MatchmakingPopup {
public:
    Ref<UserCarViewRenderer> userCar;
    Ref<SceneObject> carEndPosition;
    Ref<UserProfileComponent> me;
    // Filled from the front, without the own player. Their number limits how many opponents can
    // appear.
    std::vector<Ref<UserProfileComponent>> others;

    static Ref<CarRaceMatchmakingPopup> Show();

private:
    void OnStart() override;
    MatchedCompetition& Event() const override;
    Routine ShowSearch() override;
    Routine ShowOpponents() override;
};
