#include "App/PlayersDevice.h"
#include "Engine/Input/Input.h"
#include "Engine/Sound/Sound.h"
#include "Features/CarRace/CarRaceModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Server/LiveEvents.h"
#include "Utility/Time/DeviceClock.h"
#include "View/CarRace/CarRaceEventLeaderboardPopup.h"
#include "View/Competitions/MatchmakingPopup.h"
#include "View/Home/MainScreenController.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

namespace {
// Somebody at home while a race can be joined.
class Racer : public PlayersDevice {
protected:
    Racer() {
        Sound::UseNoDevice();
        PopupManager::Instance().OnPopupShown.Subscribe(_screen, [this](Ref<Popup> popup) {
            searches += !!popup->Object().Find<MatchmakingPopup>();
            roads += !!popup->Object().Find<CarRaceEventLeaderboardPopup>();
        });
    }

    void ComeHome() {
        for (auto other : {"solitaireCup", "puzzleCollection"})
            LiveEvents(database).Change({other, 0}, DeviceClock::UtcNow());
        LiveEvents(database).Change({"carRace", 4000}, DeviceClock::UtcNow());
        ASSERT_TRUE(LogIn());
        ProgressionModel::Instance().Reach(44);
        TutorialModel::Instance().FinishTutorial(TutorialStep::EditNameTutorial, true);
        Preferences::DeleteKey("CarRaceShownFirstTime");
        world.LoadScene("MainScene");
        world.Step(0.01f);
    }
    static Ref<Popup> TopPopup() { return PopupManager::Instance().TopPopup(); }
    static Ref<SceneObject> Find(std::string_view name) {
        auto found = (TopPopup() ? Ref<SceneObject>(TopPopup()->Object()) : World::Get().SceneRoot())->FindBelow(name);
        return found && found->IsActive() ? found : Ref<SceneObject>();
    }
    void Wait(float seconds) {
        for (float time = 0; time < seconds; time += 0.02f)
            world.Step(0.02f);
    }
    void Tap(std::string_view name, int times = 1) {
        ASSERT_TRUE(StepUntil([&] { return Input::IsEnabled() && Find(name); }, 0.02f)) << name;
        Wait(0.6f);
        auto place = Find(name)->WorldRect().Centre();
        for (int i = 0; i < times; ++i)
            Input::Tap(place);
    }
    // Closes what opens by itself until nothing comes any more, also from the server.
    void ComeToRest() {
        int calm = 0;
        EXPECT_TRUE(StepUntil(
            [&] {
                calm = TopPopup() || !Input::IsEnabled() || race.IsJoining() ? 0 : calm + 1;
                for (auto name : {"CloseButton", "Claim"})
                    if (auto button = TopPopup() ? Find(name) : Ref<SceneObject>()) {
                        Wait(0.6f);
                        if (button)
                            Input::Tap(button->WorldRect().Centre());
                        break;
                    }
                return calm > 80;
            },
            0.02f));
    }

    int searches = 0, roads = 0;
    CarRaceModel& race = CarRaceModel::Instance();
    Database database{folder + "/players.sqlite"};

private:
    struct : RoutineOwner {
    } _screen;
};
}  // namespace

TEST_F(Racer, JoinsOnceAndIsFreeToGoOnHoweverTheServerAnswers) {
    struct Case {
        const char* what;
        bool atStartPopup;
        Trouble trouble;
        int roads;
    };
    const char* path = "/live_events/car_race/join";
    for (auto& [what, atStartPopup, trouble, expected] :
         {Case{"invited", false, {.path = path, .times = 0}, 1}, Case{"late", false, {.path = path, .delay = 1.5}, 1},
          Case{"refused", false, {.path = path, .times = -1, .status = 503}, 0},
          Case{"at the start popup", true, {.path = path, .times = 0}, 1},
          Case{"refused there", true, {.path = path, .times = -1, .status = 503}, 0}}) {
        SCOPED_TRACE(what);
        Use(what);
        searches = roads = 0;
        ComeHome();
        if (trouble.times != 0)
            server->Expect(trouble);
        if (atStartPopup) {
            ComeToRest();
            Tap("PlayButton");
        }
        Tap(atStartPopup ? "Join" : "Play", 2);
        if (atStartPopup)  // which waits
            EXPECT_TRUE(StepUntil([&] { return !race.IsJoining(); }));
        Wait(0.1f);
        ComeToRest();
        EXPECT_EQ(searches, atStartPopup ? expected : 1);
        EXPECT_EQ(roads, expected);
        EXPECT_EQ(race.IsJoined(), expected > 0);
        Tap("PlayButton");
        Wait(0.5f);
        EXPECT_TRUE(PopupManager::Instance().GetPopup<StartLevelPopup>());
        server->ExpectNoTrouble();
        PopupManager::Instance().RemoveAllPopups();
        SwitchOff();
    }
}
