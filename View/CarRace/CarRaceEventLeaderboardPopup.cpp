#include "View/CarRace/CarRaceEventLeaderboardPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Text/StringExtensions.h"
#include "View/CarRace/CarRaceUserLeaderboardRenderer.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"
#include "View/Rewards/RewardsPopup.h"

#include <algorithm>

COMPONENT(CarRaceEventLeaderboardPopup, Popup, userRenderers, btnClose, claimButtonHolder, loadingCircle, claimButtonTitle, timeLabel,
          descriptionLabel, OnBtnClaimedClicked)

static CarRaceModel& Race() { return CarRaceModel::Instance(); }

Ref<CarRaceEventLeaderboardPopup> CarRaceEventLeaderboardPopup::Show() {
    if (!Race().IsJoined())
        return {};

    auto popup = FromTemplate<CarRaceEventLeaderboardPopup>("UI/HomeScreen/CarRace/CarRaceEventLeaderboardPopup");
    popup->_record = Race().Record();
    return popup;
}

// Shows the race track with the cars where the player last saw them. Load() then fetches how far they are now.
void CarRaceEventLeaderboardPopup::OnStart() {
    descriptionLabel->SetText(StringExtensions::SwapPlaceholders(Words::Translate("CarRaceEvent/car_race_popup_description"),
                                                                 {std::to_string(Race().TargetLevel())}));
    ShowLanes(Race().LastLanes());
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CarRaceEventLeaderboardPopup::OnSecondPassed);
    _loading = StartRoutine(Load());
    OnSecondPassed();
}

// Returns true if this race has ended and the player hasn't confirmed the result yet, neither here nor on another device. Collecting the
// prize confirms it. Players who have won nothing tap "Continue" instead.
bool CarRaceEventLeaderboardPopup::HasUnconfirmedResult() const {
    auto currentRecord = Race().Record();
    return currentRecord && currentRecord->id == _record->id && Race().IsRaceEnded();
}

// During the race, the popup shows the time that is left, and a button that starts the next level. After the race, this button is hidden
// until Load() has fetched the result. Then it comes back, as "Claim" or, without a prize, as "Continue".
void CarRaceEventLeaderboardPopup::OnSecondPassed() {
    bool hasResult = HasUnconfirmedResult();  // the race is over
    timeLabel->SetText(hasResult ? Words::Translate("solitaire_cup_finished") : GetEventTimeLabel(_record->endTimestamp));
    descriptionLabel->Object().SetActive(!hasResult);
    if (_isPrizeButtonShown)
        return;

    auto& playButton = claimButtonHolder;
    playButton->SetActive(!hasResult);
    if (hasResult && !_loading.IsRunning())
        _loading = StartRoutine(Load());
}

// Returns the place of a player, counted from 1.
static int FindPosition(const CarRaceModel::Lanes& rankedUsers, int64_t userId) {
    auto user = std::find_if(rankedUsers.begin(), rankedUsers.end(), [userId](auto& ranked) { return ranked.userMsg.id == userId; });
    return 1 + static_cast<int>(user - rankedUsers.begin());
}

// Shows each player of the race in a lane of the track. The lanes keep their order; the place of a player in the race follows from the
// points.
void CarRaceEventLeaderboardPopup::ShowLanes(CarRaceModel::Lanes lanes) {
    auto rankedUsers = lanes;
    std::sort(rankedUsers.begin(), rankedUsers.end(), &CarRaceLeaderboardUser::SortByScore);
    std::erase_if(rankedUsers, [](auto& user) { return user.userMsg.id == 0; });  // empty lanes

    auto previousLanes = std::move(_lanes);  // the rows point to these users until all rows have new ones
    _lanes = std::move(lanes);
    for (size_t i = 0; i < userRenderers.size(); ++i) {
        userRenderers[i]->Index = static_cast<int>(i);
        userRenderers[i]->Show(_lanes[i], FindPosition(rankedUsers, _lanes[i].userMsg.id));
    }
}

bool CarRaceEventLeaderboardPopup::IsDriving() const {
    return std::any_of(userRenderers.begin(), userRenderers.end(), [](auto& lane) { return lane->IsDriving(); });
}

// Fetches the points of all players and lets their cars drive on. If the race is over, shows the button that collects the prize as soon as
// all cars have stopped.
Routine CarRaceEventLeaderboardPopup::Load() {
    co_await Seconds(0.2);
    loadingCircle->SetActive(true);
    co_await Guard("fetching a race", Race().FetchLeaderboards());
    loadingCircle->SetActive(false);

    auto latestRecord = Race().Record();
    bool isSameRace = latestRecord && latestRecord->id == _record->id;
    if (isSameRace) {
        _record = latestRecord;
        ShowLanes(Race().CurrentLanes());
    }
    if (!HasUnconfirmedResult())
        co_return;

    co_await Seconds(0.2);
    co_await Until([this] { return !IsDriving(); });
    _isPrizeButtonShown = true;
    btnClose->SetActive(false);
    ShowClaimButton();
}

// The race is over: the button slides up from below. It says "Continue" if the player has won nothing.
void CarRaceEventLeaderboardPopup::ShowClaimButton() {
    auto* prize = Race().OwnPrize();
    claimButtonTitle->SetTerm(prize && !prize->rewards.empty() ? "btn_claim_title" : "btn_continue");
    claimButtonHolder->SetActive(true);

    auto endPosition = claimButtonHolder->LocalPosition();
    claimButtonHolder->SetLocalPosition(endPosition - Vector3{0, claimButtonHolder->Size().y, 0});
    Tween::LocalMove(claimButtonHolder, endPosition, 0.4f);
}

// Starts the next level during the race. After the race, collects the prize.
void CarRaceEventLeaderboardPopup::OnBtnClaimedClicked() {
    if (!HasUnconfirmedResult()) {
        Close();
        StartLevelPopup::Play();
        return;
    }

    auto prize = Race().FinishEvent();
    Close();
    if (!prize.rewards.empty())
        RewardsPopup::Show(prize.rewards, MainScreenController::Instance->homeScreen->header);
}
