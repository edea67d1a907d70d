/*
 * Opens the invitation to the race and the popup that searches for opponents. Both work on the one
 * CarRaceModel, and both run the start code of their base class before they fill in their own
 * parts. The search popup supplies two routines, one for the time of the search and one for its
 * result.
 */
#include "View/CarRace/CarRacePopups.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Model/User/UserModel.h"
#include "View/CarRace/CarRaceEventLeaderboardPopup.h"
#include "View/CarRace/UserCarViewRenderer.h"
#include "View/User/UserProfileComponent.h"

COMPONENT(JoinCarRaceEventPopup, CompetitionInvitation)
COMPONENT(CarRaceMatchmakingPopup, Popup, userCar, carEndPosition, me, others)

Ref<JoinCarRaceEventPopup> JoinCarRaceEventPopup::Show() {
    return Open<JoinCarRaceEventPopup>("UI/HomeScreen/CarRace/JoinCarRaceEventPopup", CarRaceModel::Instance(), From::Home);
}

void JoinCarRaceEventPopup::OnStart() {
    MatchedInvitation::OnStart();
    description->SetParameter("level", std::to_string(CarRaceModel::Instance().TargetLevel()));
}

void JoinCarRaceEventPopup::OpenLeaderboard() { CarRaceEventLeaderboardPopup::Show(); }

// ---- The search

Ref<CarRaceMatchmakingPopup> CarRaceMatchmakingPopup::Show() {
    return FromTemplate<CarRaceMatchmakingPopup>("UI/HomeScreen/CarRace/CarRaceMatchmakingPopup");
}

MatchedCompetition& CarRaceMatchmakingPopup::Event() const { return CarRaceModel::Instance(); }

void CarRaceMatchmakingPopup::OnStart() {
    MatchmakingPopup::OnStart();
    me->SetUser(UserModel::Instance().Me);
}

// While the server searches for opponents, a car drives through the popup.
Routine CarRaceMatchmakingPopup::ShowSearch() {
    // Set before DriveTo(), so that this drive already uses it. The 0 points below keep the car
    // from showing a score.
    userCar->moveDuration = 4;  // seconds
    co_await userCar->DriveTo(carEndPosition->LocalPosition(), /*points=*/0);
}

// The search was successful: the pictures of the opponents appear one after the other.
Routine CarRaceMatchmakingPopup::ShowOpponents() {
    // The local copy keeps this record for the whole loop, even if the model gets another one
    // during the waits.
    auto race = Event().Record();
    size_t shownPlayers = 0;
    for (auto* user : race->users) {
        // The own player already has a place in the popup. Opponents beyond the available places
        // are skipped: with 4 places and 5 opponents, the fifth isn't shown.
        if (user->userMsg.IsMe() || shownPlayers == others.size())
            continue;

        auto profile = others[shownPlayers];
        ++shownPlayers;
        profile->Object().SetActive(true);
        profile->SetUser(user->userMsg);
        TweenExtensions::DOFullScale(profile->Object(), Vector3::All(1.15f), 0.15f, 0.1f);
        // The scaling isn't awaited; this pause sets the pace. Four opponents take 4 * 0.15 + 0.6
        // = 1.2 seconds in all.
        co_await Seconds(0.15);
    }
    co_await Seconds(0.6);
}
