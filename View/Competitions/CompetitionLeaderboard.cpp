#include "View/Competitions/CompetitionLeaderboard.h"

#include "Engine/Scene/World.h"
#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Rewards/OpenRewardBoxPopup.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(CompetitionLeaderboard, Popup, usersList, pinnedRow, timerLabel, positionHeader, positionHeaderLabel, claimButtonTitle,
          claimButtonHolder, loadingCircle, activeHeaderHolder, finishHeaderHolder, btnClose, btnInfo, headerPrize, roomForButton,
          mirrorsChest, OnClaimClicked, OnInfoClicked)

// Opens the ranking of a competition. The players appear when Load() has fetched them.
void CompetitionLeaderboard::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CompetitionLeaderboard::OnSecondPassed);
    UpdateHeader();
    _loading = StartRoutine(Load());
    OnSecondPassed();
    if (HasUnconfirmedResult())
        DelayCloseButton();
}

// Shows the close button and the info button after a short delay. Most results are there at once, and the button that collects the prize
// replaces both. Without the delay they would flash.
void CompetitionLeaderboard::DelayCloseButton() {
    constexpr float Delay = 0.2f;
    for (auto& button : {btnClose, btnInfo}) {
        if (!button)
            continue;
        auto scale = button->LocalScale();
        button->SetLocalScale(0);
        Tween::Scale(button, scale, 0.1f).Delay(Delay);
    }
}

// Returns true if this competition has ended and the player hasn't confirmed the result yet, neither here nor on another device. Collecting
// the prize confirms it. Players who have won nothing tap "Continue" instead.
bool CompetitionLeaderboard::HasUnconfirmedResult() const {
    auto latestRecord = FindLatestRecord();
    return latestRecord && latestRecord->id == _record->id && IsOver();
}

void CompetitionLeaderboard::OnSecondPassed() {
    timerLabel->SetText(GetEventTimeLabel(_record->endTimestamp));
    UpdateButtons();

    bool mustLoadResult = !_isResultLoaded && HasUnconfirmedResult() && !_loading.IsRunning();
    if (mustLoadResult)
        _loading = StartRoutine(Load());  // the competition ended while the popup was open
}

// Fetches the ranking and shows it. If the competition is over, also shows the button that collects the prize.
Routine CompetitionLeaderboard::Load() {
    loadingCircle->SetActive(true);
    co_await Guard("fetching a leaderboard", Fetch());
    loadingCircle->SetActive(false);

    auto previousRecord = _record;  // keep it alive until the rows point into the new one
    auto latestRecord = FindLatestRecord();
    if (latestRecord && latestRecord->id == _record->id)
        _record = latestRecord;
    _isResultLoaded = HasUnconfirmedResult();  // false while the competition continues, because the ranking isn't final
    UpdateButtons();
    UpdateHeader();
    UpdateList();
    if (!_isResultLoaded)
        co_return;

    auto endPosition = claimButtonHolder->LocalPosition();
    claimButtonHolder->SetLocalPosition(endPosition - Vector3{0, World::Get().ScreenSize().y, 0});
    Tween::LocalMoveY(claimButtonHolder, endPosition.y, 0.8f).Delay(0.4f);
}

void CompetitionLeaderboard::UpdateButtons() {
    bool canCollect = _isResultLoaded && HasUnconfirmedResult();
    claimButtonHolder->SetActive(canCollect);
    btnClose->SetActive(!canCollect);
    if (btnInfo)
        btnInfo->SetActive(!canCollect);
}

// During the competition, the header shows a picture and the time that is left. After the end, it shows the player's place and prize. It
// stays empty until the final ranking has arrived, because the place isn't certain before.
void CompetitionLeaderboard::UpdateHeader() {
    auto [position, prize] = FindOwnResult();
    bool isOver = HasUnconfirmedResult();
    bool hasPlace = isOver && position >= 0;
    activeHeaderHolder->SetActive(!hasPlace);
    finishHeaderHolder->SetActive(hasPlace && _isResultLoaded);

    positionHeader->SetSprite(position < 3 ? Compose("position_header_", position + 1) : "position_header");
    positionHeaderLabel->SetText(Compose("#", position + 1));
    headerPrize->Show(&prize);
    claimButtonTitle->SetTerm(prize.rewards.empty() ? "btn_continue" : "btn_claim_title");
}

CompetitionLeaderboard::Result CompetitionLeaderboard::FindOwnResult() const {
    auto* prize = _event ? _event->OwnPrize() : nullptr;
    return {_record->position, prize ? *prize : CompetitionPrize()};
}

std::vector<std::any> CompetitionLeaderboard::Rows() const {
    std::vector<std::any> rows;
    for (const LeaderboardUser* user : _record->users)
        rows.emplace_back(user);
    return rows;
}

// Shows all players, the best first. The first time, the rows slide in one after the other. During the competition, the player's own row
// always stays visible. The result doesn't need that, because its header shows the player's place.
void CompetitionLeaderboard::UpdateList() {
    bool isFirstList = usersList->Items().empty();
    usersList->endMargin = _isResultLoaded ? roomForButton : 0;
    usersList->SetItems(Rows());
    usersList->ShowItem(0);
    if (_isResultLoaded)
        pinnedRow->Pin(-1);  // no row
    else
        PinOwnRow();
    if (!isFirstList)
        return;

    float delay = 0;
    int index = 0;
    while (auto row = usersList->RowOf(index)) {
        SlideIn(row->Object(), delay);
        delay += 0.05f;
        ++index;
    }
    SlideIn(pinnedRow->bottom->Object(), delay);
}

// Lets a row slide in from the right.
void CompetitionLeaderboard::SlideIn(SceneObject& object, float delay) {
    auto place = object.LocalPosition();
    object.SetLocalPosition(place + Vector3{1.5f * PopupWidth(), 0, 0});
    Tween::LocalMoveX(object, place.x, 0.6f).Delay(delay).Ease(Ease::OutSine);
}

// Gives the player the prize and shows it, in a chest if this competition has chests.
void CompetitionLeaderboard::OnClaimClicked() {
    auto prize = HasUnconfirmedResult() ? _event->FinishEvent() : CompetitionPrize();
    auto chest = headerPrize->ChestSprite(prize);
    Close();
    if (prize.rewards.empty())
        return;

    auto header = MainScreenController::Instance->homeScreen->header;
    if (chest.empty())
        RewardsPopup::Show(prize.rewards, header, {.term = "", .animate = false});
    else
        OpenRewardBoxPopup::Show(chest, header, prize.rewards, mirrorsChest);
}

void CompetitionLeaderboard::OnInfoClicked() {
    Close();
    ShowExplanation();
}
