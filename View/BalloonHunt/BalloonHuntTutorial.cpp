// The tutorial of the Balloon Hunt, shown when the event appears for the first time.

#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "View/BalloonHunt/BalloonHuntPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Tutorials/GameTutorial.h"

static Answer<bool> TellAboutBalloons(Ref<Popup> popup) {
    auto hunt = popup->Object().Find<BalloonHuntPopup>();
    if (!hunt)
        co_return false;
    {
        GameTutorial::TouchBlocker blocker;
        co_await Until([hunt] { return !hunt || hunt->IntroAnimationDone; });
    }
    if (!hunt)
        co_return false;
    auto prizes = GameTutorial::AddMessages(*hunt, "UI/HomeScreen/BalloonHunt/BalloonHuntTutorialComponent_1");
    if (!co_await GameTutorial::Tell(prizes, {hunt->rewardHolder, hunt->headerGroup}))
        co_return false;
    prizes->Object().Destroy();
    auto balloons = GameTutorial::AddMessages(*hunt, "UI/HomeScreen/BalloonHunt/BalloonHuntTutorialComponent_2");
    if (!co_await GameTutorial::Tell(balloons, {hunt->balloonHolder, hunt->bottomHolder}))
        co_return false;
    balloons->Object().Destroy();
    co_return true;
}

static Routine ShowBalloonHunt(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] { return BalloonHuntModel::Instance().IsActive(); };
    co_await GameTutorial::Show(home, {TutorialStep::BalloonHuntIntroduction, "BalloonHunt", canStart, nullptr, TellAboutBalloons});
}
HOME_STEP(Tutorials, ShowBalloonHunt)
