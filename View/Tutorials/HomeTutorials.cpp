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
Ref<AreaTaskCompleteButton> FindBuildButton(AreaTasksController& tasks) {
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
    constexpr int StarsForOnePiece = 2, StarsForTwoPieces = 4;
    auto& room = Rooms().CurrentAreaData();
    if (!outcome.IsWon() || room.AreaId > 1 || !Rooms().HasTasksForClaim())
        co_return;

    auto stars = WalletModel::Instance().Stars();
    bool canBuySecondPiece = stars == StarsForOnePiece && room.userCompletedTasks.size() == 1;
    bool canBuyTwoMorePieces = stars > 0 && stars % StarsForTwoPieces == 0;
    if (!canBuySecondPiece && !canBuyTwoMorePieces)
        co_return;

    co_await home->WaitForPlayer();
    home->StartRoutine(ShowNextPiece());
}

// Points at the price tags and at the button that confirms, until the player has built a piece or left the build mode. Returns whether a
// piece was built.
Answer<bool> LeadToPiece(Ref<AreaTasksController> tasks) {
    auto choices = tasks->buildModeController->choiceController;
    int piecesBefore = Rooms().NumOfClaimedTaskThisSession;
    auto isBuilt = [piecesBefore] { return Rooms().NumOfClaimedTaskThisSession > piecesBefore; };
    auto isLeft = [tasks] { return !tasks->IsBuildingActive(); };
    while (!isLeft() && !isBuilt()) {
        if (choices->IsOpen()) {
            co_await Seconds(0.45);
            auto confirm = choices->Object().FindDescendant("Confirm");
            co_await TutorialHighlight::Show({.Target = confirm, .AnchorPosition = AnchorPosition::RightCenter},
                                             [=] { return isLeft() || isBuilt() || !choices->IsOpen(); });
        } else if (auto piece = FindBuildButton(*tasks)) {
            co_await TutorialHighlight::Show({.Target = piece->Object(), .AnchorPosition = AnchorPosition::BottomCenter},
                                             [=] { return isLeft() || isBuilt() || choices->IsOpen(); });
        }
        co_await NextFrame();
    }
    co_return isBuilt();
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
    bool hasOpenedTasks =
        co_await TutorialHighlight::Show({.Target = area->btnTasks, .Message = "Tutorials/tasks_introduction", .BlocksOtherTouches = true},
                                         [tasks] { return tasks->IsBuildingActive(); });
    if (!hasOpenedTasks)
        co_return;
    co_await Seconds(0.5);

    bool isBuilt = co_await LeadToPiece(tasks);
    if (isBuilt)
        tutorial.End();
    co_await Seconds(2.5);

    if (tasks->IsBuildingActive())
        co_await TutorialHighlight::Show(
            {.Target = tasks->Object().FindDescendant("Close"), .AnchorPosition = AnchorPosition::BottomCenter},
            [tasks] { return !tasks->IsBuildingActive(); });
    co_await home->WaitForPlayer();
}

const char* FindPlayButtonHint() {
    auto openPieces = Rooms().GetAllUncompletedTaskSettings(/*sortInCompletionOrder=*/true);
    auto builtIds = Rooms().CurrentAreaData().CompletedIds();
    bool isSofa = std::any_of(openPieces.begin(), openPieces.end(), [&](auto* piece) {
        return piece->LocalizationKey == "sofa" && piece->IsEligibleToShow(builtIds) && piece->Price == WalletModel::Instance().Stars() + 1;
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
    bool hasOpenedPopup = co_await TutorialHighlight::Show(
        {.Target = home->playButtonController->Object(), .Message = FindPlayButtonHint(), .BlocksOtherTouches = true},
        [] { return PopupManager::Instance().NumOfPopups() > 0; });
    if (!hasOpenedPopup)
        co_return;

    tutorial.End();
    co_await Seconds(0.5);
    if (auto popup = findPopup())
        co_await TutorialHighlight::Show({.Target = popup->Object().FindDescendant("PlayLevel"), .BlocksOtherTouches = true},
                                         [findPopup] { return !findPopup(); });
}
Routine ShowFirstPlay(Ref<HomeScreenController> home, LevelOutcome) { co_await ShowPlay(home, TutorialStep::PlayLevelTutorial, 2); }
Routine ShowNextPlay(Ref<HomeScreenController> home, LevelOutcome) { co_await ShowPlay(home, TutorialStep::PlayNextLevelTutorial, 3); }
}  // namespace

HOME_STEP(Tutorials, ShowTasks)
HOME_STEP(Tutorials, ShowFirstPlay)
HOME_STEP(Tutorials, ShowNextPlay)
HOME_STEP(Offers, LeadBackToRoom)
