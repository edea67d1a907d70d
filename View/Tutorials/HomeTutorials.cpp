// The first tutorials of the home screen: what stars are for, and how to start the next level.

#include "Features/Areas/AreasModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "View/Areas/AreaController.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"
#include "View/Tutorials/RunningTutorial.h"
#include "View/Tutorials/TutorialHighlight.h"

#include <algorithm>

namespace {
AreasModel& Rooms() { return AreasModel::Instance(); }

// Returns the price tag of a piece of furniture that the player can buy, or an empty Ref. At the start of the first room there is always
// one.
Ref<AreaTaskCompleteButton> FindPiece(AreaTasksController& tasks) {
    auto buttons = tasks.Object().FindAllInSubtree<AreaTaskCompleteButton>();
    return buttons.empty() ? Ref<AreaTaskCompleteButton>() : buttons.front();
}

// Reminds the player to furnish the first room: when there are enough stars for its second piece, and whenever there are enough for two
// more pieces. Not after every win, because some players prefer to go on playing. LeadBackToRoom is the last step at home, because nothing
// waits until the player has read this hint.
Routine ShowNextPiece() {
    co_await TutorialHighlight::Show({.Target = AreaController::Instance->btnTasks, .Message = "Tutorials/next_piece_introduction"},
                                     TutorialHighlight::TapAnywhere());
}
Routine LeadBackToRoom(Ref<HomeScreenController> home, LevelOutcome outcome) {
    constexpr int ForOnePiece = 2, ForTwoPieces = 4;
    auto& room = Rooms().CurrentAreaData();
    auto stars = WalletModel::Instance().Stars();
    bool isForgotten = stars > 0 && (stars % ForTwoPieces == 0 || (stars == ForOnePiece && room.userCompletedTasks.size() == 1));
    if (!outcome.IsWon() || room.AreaId > 1 || !isForgotten || !Rooms().HasTasksForClaim())
        co_return;
    co_await home->WaitForPlayer();
    home->StartRoutine(ShowNextPiece());
}

// Lets the player buy the first piece of the room. If the player leaves before that, the tutorial starts again the next time.
Routine ShowTasks(Ref<HomeScreenController> home, LevelOutcome) {
    if (WalletModel::Instance().Stars() <= 0)
        co_return;
    RunningTutorial tutorial(TutorialStep::TasksIntroduction);
    if (!tutorial)
        co_return;
    auto& room = Rooms().CurrentAreaData();
    if (room.AreaId > 1 || !room.userCompletedTasks.empty()) {
        tutorial.End();
        co_return;
    }
    co_await home->WaitForPlayer();
    auto area = AreaController::Instance;
    auto tasks = area->areaTasksController;
    auto isLeft = [tasks] { return !tasks->IsBuildingActive(); };
    if (!co_await TutorialHighlight::Show({.Target = area->btnTasks, .Message = "Tutorials/tasks_introduction", .BlocksOthers = true},
                                          [tasks] { return tasks->IsBuildingActive(); }))
        co_return;
    co_await Seconds(0.5);

    auto choices = tasks->buildModeController->choiceController;
    int built = Rooms().NumOfClaimedTaskThisSession;
    auto isBuilt = [built] { return Rooms().NumOfClaimedTaskThisSession > built; };
    while (!isLeft() && !isBuilt()) {
        if (choices->IsOpen()) {
            co_await Seconds(0.45);
            auto confirm = choices->Object().FindDescendant("Confirm");
            co_await TutorialHighlight::Show({.Target = confirm, .AnchorPosition = AnchorPosition::RightCenter},
                                             [=] { return isLeft() || isBuilt() || !choices->IsOpen(); });
        } else if (auto piece = FindPiece(*tasks)) {
            co_await TutorialHighlight::Show({.Target = piece->Object(), .AnchorPosition = AnchorPosition::BottomCenter},
                                             [=] { return isLeft() || isBuilt() || choices->IsOpen(); });
        }
        co_await NextFrame();
    }
    if (isBuilt())
        tutorial.End();
    co_await Seconds(2.5);
    if (!isLeft())
        co_await TutorialHighlight::Show(
            {.Target = tasks->Object().FindDescendant("Close"), .AnchorPosition = AnchorPosition::BottomCenter}, isLeft);
    co_await home->WaitForPlayer();
}

const char* WhatTheNextStarBrings() {
    auto open = Rooms().GetAllUncompletedTaskSettings(true);
    auto built = Rooms().CurrentAreaData().CompletedIds();
    bool isSofa = std::any_of(open.begin(), open.end(), [&](auto* piece) {
        return piece->LocalizationKey == "sofa" && piece->IsEligibleToShow(built) && piece->Price == WalletModel::Instance().Stars() + 1;
    });
    return isSofa ? "Tutorials/next_star_sofa" : "play_level_popup_description";
}

// Leads to the Play button, then to the button in the start popup.
Routine ShowPlay(Ref<HomeScreenController> home, TutorialStep step, int userLevel) {
    RunningTutorial tutorial(step);
    int level = ProgressionModel::Instance().CurrentUserJourneyLevel();
    if (!tutorial || level < userLevel)
        co_return;
    if (level > userLevel) {
        tutorial.End();
        co_return;
    }
    co_await home->WaitForPlayer();
    auto findPopup = [] { return PopupManager::Instance().GetPopup<StartLevelPopup>(); };
    bool isOpen = co_await TutorialHighlight::Show(
        {.Target = home->playButtonController->Object(), .Message = WhatTheNextStarBrings(), .BlocksOthers = true},
        [] { return PopupManager::Instance().NumOfPopups() > 0; });
    if (!isOpen)
        co_return;
    tutorial.End();
    co_await Seconds(0.5);
    if (auto popup = findPopup())
        co_await TutorialHighlight::Show({.Target = popup->Object().FindDescendant("PlayLevel"), .BlocksOthers = true},
                                         [findPopup] { return !findPopup(); });
}
Routine ShowFirstPlay(Ref<HomeScreenController> home, LevelOutcome) { co_await ShowPlay(home, TutorialStep::PlayLevelTutorial, 2); }
Routine ShowNextPlay(Ref<HomeScreenController> home, LevelOutcome) { co_await ShowPlay(home, TutorialStep::PlayNextLevelTutorial, 3); }
}  // namespace

HOME_STEP(Tutorials, ShowTasks)
HOME_STEP(Tutorials, ShowFirstPlay)
HOME_STEP(Tutorials, ShowNextPlay)
HOME_STEP(Offers, LeadBackToRoom)
