// The tutorial of the Balloon Hunt, shown when the event appears for the first time.

#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "View/BalloonHunt/BalloonHuntPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Tutorials/GameTutorial.h"

// Explains the gifts, then the balloons and the button below them. Returns false if the player has closed the popup before the end.
static Answer<bool> ExplainBalloons(Ref<Popup> popup) {
    auto hunt = popup->Object().Find<BalloonHuntPopup>();
    if (!hunt)
        co_return false;

    {
        GameTutorial::TouchBlocker blocker;  // no touches until the board has appeared
        co_await Until([hunt] { return !hunt || hunt->IntroAnimationDone; });
    }
    if (!hunt)
        co_return false;

    auto prizeMessages = GameTutorial::AddMessages(*hunt, "UI/HomeScreen/BalloonHunt/BalloonHuntTutorialComponent_1");
    bool hasSeenPrizes = co_await GameTutorial::ShowNextMessage(prizeMessages, {hunt->rewardHolder, hunt->headerGroup});
    if (!hasSeenPrizes)
        co_return false;
    prizeMessages->Object().Destroy();

    auto balloonMessages = GameTutorial::AddMessages(*hunt, "UI/HomeScreen/BalloonHunt/BalloonHuntTutorialComponent_2");
    bool hasSeenBalloons = co_await GameTutorial::ShowNextMessage(balloonMessages, {hunt->balloonHolder, hunt->bottomHolder});
    if (!hasSeenBalloons)
        co_return false;
    balloonMessages->Object().Destroy();
    co_return true;
}

static Routine ShowBalloonHunt(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] { return BalloonHuntModel::Instance().IsActive(); };
    co_await GameTutorial::Show(home, {.Step = TutorialStep::BalloonHuntIntroduction,
                                       .Icon = "BalloonHunt",
                                       .CanStart = canStart,
                                       .Prepare = nullptr,
                                       .Explain = ExplainBalloons});
}
HOME_STEP(Tutorials, ShowBalloonHunt)
