#include "App/PlayersDevice.h"
#include "App/WithScreen.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Sound/Sound.h"
#include "Model/LiveEvents/LiveEventSyncer.h"
#include "Utility/Resources.h"
#include "Utility/Time/Millis.h"
#include "View/AutoPlay/AutoBotHomePlayer.h"
#include "View/AutoPlay/AutoBotLevelPlayer.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/EventIcon.h"

namespace {
class HomeIconsOfCalendar : public WithScreen<PlayersDevice> {
protected:
    HomeIconsOfCalendar() {
        ownServerFiles.reset();
        Sound::UseNoDevice();
        SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");
        EXPECT_TRUE(LogIn());
    }

    // Starts the game on this day, counted from today, and closes everything that home opens by itself.
    Ref<HomeScreenController> ComeHome(int wonLevels, int day) {
        ProgressionModel::Instance().ReachLevel(wonLevels + 1);
        world.Step(0.1f);
        DeviceClock::SetAhead(day * Millis::Day);
        EXPECT_TRUE(StartAgain());
        EXPECT_TRUE(StepUntil([] { return !LiveEventSyncer::Instance().ShouldSync(); }));
        world.LoadScene("MainScene");
        world.Step(0.1f);
        auto seeing = AutoBotLevelPlayer::Instance().StartRoutine(AutoBotHomePlayer::TapUntilIdle());
        EXPECT_TRUE(StepUntil([&] { return !seeing.IsRunning(); }, 0.1f));
        return MainScreenController::Instance->homeScreen;
    }
    // Returns how much of the column is empty; below 0 if it must be scrolled.
    static float FreeSpaceIn(const HomeScreenController& home, std::string_view name) {
        auto column = home.Object().FindDescendant(name)->Get<ScrollRect>();
        return column->ViewLength() - column->content->Size().y;
    }
};
}  // namespace

TEST_F(HomeIconsOfCalendar, HidesNoneWhileOtherColumnHasRoom) {
    constexpr int Days = 28;  // then the calendar begins again
    constexpr float OneMore = 204;
    size_t eventsOnTheRight = 0;
    for (int i = 0; i < 2 * Days; ++i) {
        int wonLevels = i < Days ? 130 : 290;
        auto home = ComeHome(wonLevels, i);
        for (Vector2 size : {Vector2{1080, 1920}, {1080, 2340}, {1440, 1920}}) {
            world.SetScreenSize(size);
            world.Step(0.1f);
            std::string shown;
            for (auto& icon : home->icons->FindAll<Button>())
                shown += Compose(" ", icon->Object().Name());
            for (auto& icon : home->icons->FindAll<EventIcon>())
                eventsOnTheRight += home->icons->IsOnTheRight(icon->Object());
            float left = FreeSpaceIn(*home, "LeftColumn"), right = FreeSpaceIn(*home, "RightColumn");
            EXPECT_FALSE(std::min(left, right) < 0 && std::max(left, right) >= OneMore)
                << "in " << i << " days, " << wonLevels << " levels, " << size.x << "x" << size.y << ":" << shown;
        }
    }
    EXPECT_GT(eventsOnTheRight, 0u);
}
