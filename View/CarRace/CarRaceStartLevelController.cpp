#include "View/CarRace/CarRaceStartLevelController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(CarRaceStartLevelController, CompetitionStartLevelBlock, lights)
COMPONENT(CarRaceStartLevelList, Spool, finishEntry)
COMPONENT(CarRaceMiniUserLeaderboardRenderer, LeaderboardEntryRenderer)

static CarRaceModel& Race() { return CarRaceModel::Instance(); }

MatchedCompetition& CarRaceStartLevelController::Event() const { return Race(); }

// Returns the rows of a small ranking of the race, which is shown before each level: the players who have arrived, the finish line, and the
// players who are still driving.
std::vector<std::any> CarRaceStartLevelController::Rows() const {
    auto isDriving = [](auto& row) {
        auto* user = *std::any_cast<const LeaderboardUser*>(&row);
        return !Race().HasArrived(*user);
    };

    auto rows = CompetitionStartLevelBlock::Rows();
    auto firstDrivingPlayer = std::find_if(rows.begin(), rows.end(), isDriving);
    rows.insert(firstDrivingPlayer, std::any());  // the finish line
    return rows;
}

// Lets the car in the invitation to the race flash its lights.
void CarRaceStartLevelController::AnimateInvitation() {
    lights->SetAlpha(0);
    auto flashing = Tween::Sequence();
    flashing.AppendInterval(2);
    flashing.Append(TweenExtensions::DOSafeFade(lights, 1, 1.5f));
    flashing.AppendInterval(0.5f);
    flashing.Append(TweenExtensions::DOSafeFade(lights, 0, 1.5f));
    flashing.AppendInterval(2);
    flashing.On(*lights).Loop(-1);
}

std::string CarRaceStartLevelList::GetRendererForItem(const std::any& item, int index) {
    return item.has_value() ? Spool::GetRendererForItem(item, index) : finishEntry.path;
}

// Returns the player's place in the race, counted from 1, or -1 if there is no race any more.
int CarRaceMiniUserLeaderboardRenderer::Position() const {
    auto race = Race().Record();
    if (!race)
        return -1;

    auto user = std::find(race->users.begin(), race->users.end(), Player());
    return 1 + static_cast<int>(user - race->users.begin());
}

void CarRaceMiniUserLeaderboardRenderer::UpdateScore(int32_t points) { scoreLabel->SetText(Compose(points, "/", Race().TargetLevel())); }

void CarRaceMiniUserLeaderboardRenderer::UpdatePositionImage(AtlasImage& image, int position) {
    bool hasMedal = position >= 1 && position <= 3 && Player()->points > 0;
    image.Object().SetActive(hasMedal);
    if (hasMedal)
        image.SetSprite(Compose("medal_", position));
}
