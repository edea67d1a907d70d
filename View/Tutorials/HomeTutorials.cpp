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

// Points at the button that opens the build mode, until the player taps anywhere.
Routine ShowNextPiece() {
    co_await TutorialHighlight::Show({.Target = AreaController::Instance->btnTasks, .Message = "Tutorials/next_piece_introduction"},
                                     TutorialHighlight::TapAnywhere());
}

// Players win stars and buy furniture with them. In the first room, this reminds a player who goes on playing instead: when there are
// enough stars for the second piece, and then whenever two more pieces could be bought. Not after every win, because some players prefer to
// save their stars.
Routine LeadBackToRoom(Ref<HomeScreenController> home, LevelOutcome outcome) {
    constexpr int StarsForOnePiece = 2, StarsForTwoPieces = 4;
    auto& room = Rooms().CurrentAreaData();
    if (!outcome.IsWon() || room.AreaId > 1)
        co_return;
    bool canBuyAnyPiece = Rooms().HasTasksForClaim();
    if (!canBuyAnyPiece)
        co_return;

    auto stars = WalletModel::Instance().Stars();
    bool canBuySecondPiece = stars == StarsForOnePiece && room.userCompletedTasks.size() == 1;
    bool canBuyTwoMorePieces = stars > 0 && stars % StarsForTwoPieces == 0;  // a multiple, so that most wins bring no reminder
    if (!canBuySecondPiece && !canBuyTwoMorePieces)
        co_return;

    co_await home->WaitForPlayer();
    home->StartRoutine(ShowNextPiece());  // not awaited: its hint stays until a tap, and no other step follows
}

// Leads the player to buy a piece of furniture: points at its price tag, then at the button that confirms its colour. Ends when a piece was
// built, and returns true, or when the player has left the build mode.
Answer<bool> LeadToPiece(Ref<AreaTasksController> tasks) {
    auto choices = tasks->buildModeController->choiceController;  // the colours of the piece whose price tag was tapped
    int piecesBefore = Rooms().NumOfClaimedTaskThisSession;
    auto isBuilt = [piecesBefore] { return Rooms().NumOfClaimedTaskThisSession > piecesBefore; };
    auto isLeft = [tasks] { return !tasks->IsBuildingActive(); };
    while (!isLeft() && !isBuilt()) {
        if (choices->IsOpen()) {
            co_await Seconds(0.45);  // they are sliding in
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

// When the player has won the first star, leads to the room, where the star buys the first piece of furniture. If the player leaves before
// that, the tutorial starts again the next time.
Routine ShowTasks(Ref<HomeScreenController> home, LevelOutcome) {
    if (WalletModel::Instance().Stars() <= 0)
        co_return;
    RunningTutorial tutorial(TutorialStep::TasksIntroduction);
    if (!tutorial)
        co_return;

    auto& room = Rooms().CurrentAreaData();
    bool hasAlreadyBuilt = room.AreaId > 1 || !room.userCompletedTasks.empty();
    if (hasAlreadyBuilt) {
        tutorial.MarkAsSeen();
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
        tutorial.MarkAsSeen();
    co_await Seconds(2.5);  // time to look at the new piece, if there is one

    if (tasks->IsBuildingActive())
        co_await TutorialHighlight::Show(
            {.Target = tasks->Object().FindDescendant("Close"), .AnchorPosition = AnchorPosition::BottomCenter},
            [tasks] { return !tasks->IsBuildingActive(); });
    co_await home->WaitForPlayer();  // home continues with its next step when this routine ends
}

// Returns the text beside the Play button. If one more star is enough for the sofa, the text says so.
const char* FindPlayButtonHint() {
    auto openPieces = Rooms().GetAllUncompletedTaskSettings(/*sortInCompletionOrder=*/true);
    auto builtIds = Rooms().CurrentAreaData().CompletedIds();
    bool needsOneStarForSofa = std::any_of(openPieces.begin(), openPieces.end(), [&](auto* piece) {
        return piece->LocalizationKey == "sofa" && piece->IsEligibleToShow(builtIds) && piece->Price == WalletModel::Instance().Stars() + 1;
    });
    return needsOneStarForSofa ? "Tutorials/next_star_sofa" : "play_level_popup_description";
}

// Shows the player how to start a certain level: points at the Play button on the home screen, then at the button in the popup that it
// opens.
Routine ShowPlay(Ref<HomeScreenController> home, TutorialStep step, int levelToStart) {
    RunningTutorial tutorial(step);
    int level = ProgressionModel::Instance().CurrentUserJourneyLevel();
    if (!tutorial || level < levelToStart)
        co_return;
    if (level > levelToStart) {  // the player has started it without help
        tutorial.MarkAsSeen();
        co_return;
    }

    co_await home->WaitForPlayer();
    auto findPopup = [] { return PopupManager::Instance().GetPopup<StartLevelPopup>(); };
    bool hasOpenedPopup = co_await TutorialHighlight::Show(
        {.Target = home->playButtonController->Object(), .Message = FindPlayButtonHint(), .BlocksOtherTouches = true},
        [] { return PopupManager::Instance().NumOfPopups() > 0; });
    if (!hasOpenedPopup)
        co_return;

    tutorial.MarkAsSeen();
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
