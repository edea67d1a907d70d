#include "View/Competitions/CompetitionStartLevelBlock.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Features/CookieRush/CookieRushModel.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Model/Progression/ProgressionModel.h"
#include "View/Common/Toast.h"
#include "View/Competitions/MatchedCompetitionIcon.h"
#include "View/Level/LevelRounds.h"
#include "View/Level/LevelSkin.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Popup/Popup.h"

#include <algorithm>

COMPONENT(CompetitionStartLevelBlock, Component, timeLabel, usersLists, mainJoinHolder, loadingCircle, eventBg, OnStartClicked)

// Shows a competition below the popup that starts a level: one in which the player takes part, otherwise one that the player can join.
void CompetitionStartLevelBlock::ShowIn(const Ref<SceneObject>& holder) {
    struct Block {
        const Competition& event;
        const char* path;
    };
    const Block blocks[] = {{CookieRushModel::Instance(), "UI/Popup/HomeScreen/CookieRush/CookieRushHolder"},
                            {CarRaceModel::Instance(), "UI/HomeScreen/CarRace/CarRaceStartLevelHolder"}};
    auto isJoined = [](auto& block) { return block.event.IsJoined(); };
    auto isShown = [](auto& block) { return block.event.ShowEvent(); };
    auto block = std::find_if(std::begin(blocks), std::end(blocks), isJoined);
    if (block == std::end(blocks))
        block = std::find_if(std::begin(blocks), std::end(blocks), isShown);
    if (block == std::end(blocks))
        return;

    auto panel = SceneObject::FromTemplate(block->path, holder)->Get<CompetitionStartLevelBlock>();
    panel->Initialize();
}

// Shows the ranking around the player's own place, or a button for joining the competition. The background has the colour of the next
// level.
void CompetitionStartLevelBlock::Initialize() {
    auto difficulty = ProgressionModel::Instance().NexLevel().UserDifficulty;
    // If the next level is a round of the Garden League, the background has a name that LevelSkin doesn't know.
    bool isLeagueLevel = LevelRound::Next().has_value();
    eventBg->SetSprite(isLeagueLevel ? "start_level_event_bg_garden_league"
                                     : LevelSkin::Of(difficulty, /*isLeague=*/false).FrameSprite("start_level_event_bg"));
    loadingCircle->SetActive(false);

    _record = Event().Record();
    bool isJoined = Event().IsJoined();
    usersLists->Object().SetActive(isJoined);
    mainJoinHolder->SetActive(!isJoined);
    if (isJoined) {
        usersLists->SetItems(Rows());
        usersLists->ShowItem(std::max(0, _record->position), 0.5f);
    } else {
        AnimateInvitation();
    }

    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CompetitionStartLevelBlock::UpdateTime);
    UpdateTime();
    StartRoutine(StartFlyIn());
}

std::vector<std::any> CompetitionStartLevelBlock::Rows() const {
    std::vector<std::any> rows;
    for (const LeaderboardUser* user : _record->users)
        rows.emplace_back(user);
    return rows;
}

void CompetitionStartLevelBlock::UpdateTime() {
    timeLabel->SetText(GetEventTimeLabel(_record->endTimestamp));
    Object().SetActive(Event().ShowEvent());  // hides the invitation once the event is over; players who take part still see the panel
}

// Lets the panel rise from behind the popup, a little too high at first.
Routine CompetitionStartLevelBlock::StartFlyIn() {
    float endY = Object().LocalPosition().y;
    Object().SetLocalPosition(Object().LocalPosition() - Vector3{0, Object().Size().y, 0});
    co_await Tween::LocalMoveY(Object(), endY + 30, 0.25f);
    co_await Tween::LocalMoveY(Object(), endY - 10, 0.1f);
    co_await Tween::LocalMoveY(Object(), endY, 0.1f);
}

void CompetitionStartLevelBlock::OnStartClicked() {
    if (!_joining.IsRunning())
        _joining = StartRoutine(Join());
}

// Joins the competition. Then closes the popup and continues on the home screen, which shows the competition before it starts the level.
Routine CompetitionStartLevelBlock::Join() {
    mainJoinHolder->SetActive(false);
    loadingCircle->SetActive(true);
    co_await Event().Join();

    auto popup = Object().FindInAncestors<Popup>();
    co_await Until([popup] { return PopupManager::Instance().TopPopup() == popup; });  // a popup with an explanation may cover it
    loadingCircle->SetActive(false);
    mainJoinHolder->SetActive(true);

    if (!Event().IsJoined()) {
        Toast::ShowNoAnswer();
        co_return;
    }

    auto& event = Event();
    popup->Close();
    // The player has joined already. The icon on the home screen now shows the opponents and the ranking, then starts the level.
    MatchedCompetitionIcon::Join(event, MatchedCompetitionIcon::Afterwards::PlayLevel);
}
