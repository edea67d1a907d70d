/*
 * Connects the home screen icon to the race by giving its base class the race model and the popups
 * for ranking, invitation and search. A looping routine, started with the icon, animates it. The
 * last lines hand the icon's show function to the home steps.
 */
#include "View/CarRace/CarRaceEventBtnController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CarRace/CarRaceModel.h"
#include "View/CarRace/CarRaceEventLeaderboardPopup.h"
#include "View/CarRace/CarRacePopups.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"

COMPONENT(CarRaceEventBtnController, MatchedCompetitionIcon, leftFlag, rightFlag, lights)

MatchedCompetition& CarRaceEventBtnController::Event() const { return CarRaceModel::Instance(); }
void CarRaceEventBtnController::OpenLeaderboard() { CarRaceEventLeaderboardPopup::Show(); }
void CarRaceEventBtnController::OpenInvitation() { JoinCarRaceEventPopup::Show(); }
Ref<Popup> CarRaceEventBtnController::OpenSearch() { return CarRaceMatchmakingPopup::Show(); }

void CarRaceEventBtnController::OnStarted() { StartRoutine(Idle()); }

// As long as the icon exists, its flags wave and its car flashes the lights.
Routine CarRaceEventBtnController::Idle() {
    while (true) {
        co_await Seconds(2);
        Tween::LocalRotate(leftFlag, {0, 0, 15}, 2);
        co_await Tween::LocalRotate(rightFlag, {0, 0, -15}, 2);
        // Not awaited, so both flags swing back while the lights fade in. The right one needs 2
        // seconds, exactly the fade of 1.5 plus the pause of 0.5. One round takes 7.5 seconds.
        Tween::LocalRotate(leftFlag, {}, 1.5f);
        Tween::LocalRotate(rightFlag, {}, 2);
        co_await TweenExtensions::DOSafeFade(lights, 1, 1.5f);
        co_await Seconds(0.5);
        co_await TweenExtensions::DOSafeFade(lights, 0, 1.5f);
    }
}

static constexpr auto ShowCarRace = &CompetitionIcon::ShowAtHome<CarRaceEventBtnController>;
HOME_STEP(Earnings, ShowCarRace)
