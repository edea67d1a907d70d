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

void CarRaceEventLeaderboardPopup::OnStart() {
    descriptionLabel->SetText(StringExtensions::SwapPlaceholders(Words::Translate("CarRaceEvent/car_race_popup_description"),
                                                                 {std::to_string(Race().TargetLevel())}));
    ShowLanes(Race().LastLanes());
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CarRaceEventLeaderboardPopup::OnSecond);
    _loading = StartRoutine(Load());
    OnSecond();
}

// Returns true if this race has ended and its prize wasn't collected yet, neither here nor on another device.
bool CarRaceEventLeaderboardPopup::IsResult() const {
    auto held = Race().Record();
    return held && held->id == _record->id && Race().IsRaceEnded();
}

void CarRaceEventLeaderboardPopup::OnSecond() {
    timeLabel->SetText(IsResult() ? Words::Translate("solitaire_cup_finished") : GetEventTimeLabel(_record->endTimestamp));
    descriptionLabel->Object().SetActive(!IsResult());
    if (!_isResultLoaded)
        claimButtonHolder->SetActive(!IsResult());
    if (!_isResultLoaded && IsResult() && !_loading.IsRunning())
        _loading = StartRoutine(Load());  // the race ended while the popup was open
}

void CarRaceEventLeaderboardPopup::ShowLanes(CarRaceModel::Lanes lanes) {
    auto ranked = lanes;
    std::sort(ranked.begin(), ranked.end(), &CarRaceLeaderboardUser::SortByScore);
    std::erase_if(ranked, [](auto& user) { return user.userMsg.id == 0; });
    auto placeOf = [&](int64_t id) {
        return 1 + static_cast<int>(std::find_if(ranked.begin(), ranked.end(), [&](auto& user) { return user.userMsg.id == id; }) -
                                    ranked.begin());
    };
    auto last = std::exchange(_lanes, std::move(lanes));  // keep the old users alive until all lanes have new ones
    for (size_t i = 0; i < userRenderers.size(); ++i) {
        userRenderers[i]->Index = static_cast<int>(i);
        userRenderers[i]->Show(_lanes[i], placeOf(_lanes[i].userMsg.id));
    }
}

bool CarRaceEventLeaderboardPopup::IsDriving() const {
    return std::any_of(userRenderers.begin(), userRenderers.end(), [](auto& lane) { return lane->IsDriving(); });
}

Routine CarRaceEventLeaderboardPopup::Load() {
    co_await Seconds(0.2);
    loadingCircle->SetActive(true);
    co_await Guard("fetching a race", Race().FetchLeaderboards());
    loadingCircle->SetActive(false);
    if (auto held = Race().Record(); held && held->id == _record->id) {
        _record = held;
        ShowLanes(Race().CurrentLanes());
    }
    if (!IsResult())
        co_return;
    co_await Seconds(0.2);
    co_await Until([this] { return !IsDriving(); });
    _isResultLoaded = true;
    btnClose->SetActive(false);
    auto* prize = Race().OwnPrize();
    claimButtonTitle->SetTerm(prize && !prize->rewards.empty() ? "btn_claim_title" : "btn_continue");
    claimButtonHolder->SetActive(true);
    auto place = claimButtonHolder->LocalPosition();
    claimButtonHolder->SetLocalPosition(place - Vector3{0, claimButtonHolder->Size().y, 0});
    Tween::LocalMove(claimButtonHolder, place, 0.4f);
}

void CarRaceEventLeaderboardPopup::OnBtnClaimedClicked() {
    if (!IsResult()) {
        Close();
        return StartLevelPopup::Play();
    }
    auto prize = Race().FinishEvent();
    Close();
    if (!prize.rewards.empty())
        RewardsPopup::Show(prize.rewards, MainScreenController::Instance->homeScreen->header);
}
