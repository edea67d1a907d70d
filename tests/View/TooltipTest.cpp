#include "Engine/Input/Input.h"
#include "Engine/Layout/LayoutGroup.h"
#include "Engine/Sound/Sound.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "RestlessHomePlayer.h"
#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Records/Rewards/RewardSource.h"
#include "Records/User/User.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Settings/GeneralSettings.h"
#include "Utility/Resources.h"
#include "View/Rewards/OpenRewardBoxPopup.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Tooltips/BonusRewardTooltip.h"
#include "View/Tooltips/HallOfFameTooltip.h"
#include "View/Tooltips/RewardContainerTooltip.h"
#include "View/Tooltips/TooltipMessagePopup.h"
#include "View/User/ProfileInfoTooltip.h"

#include <gtest/gtest.h>

namespace {
class Tooltips : public testing::Test {
protected:
    Tooltips() {
        Sound::UseNoDevice();
        SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");
        target = SceneObject::Create("target", world.SceneRoot());
    }
    void Wait(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.02f)
            world.Step(0.02f);
    }
    static int Open() { return TooltipOverlay::Instance().Object().ChildCount(); }

    World world;
    Ref<SceneObject> target;
};

TEST_F(Tooltips, StayOnScreenAndPointAtTheirTarget) {
    using enum TooltipPosition;
    auto tooltip =
        TooltipMessagePopup::Show(*target, Top, "Take card after card to fill the bar and win this. Drawing from the deck empties it.");
    Wait(0.4f);
    // The same tooltip is moved from place to place. What it was shifted by before must not remain.
    struct Case {
        Vector2 place;
        TooltipPosition side;
    };
    for (auto [place, side] : {Case{{540, 900}, Top}, {{30, 900}, Top}, {{1060, 900}, Top}, {{540, 900}, Top}, {{540, 1900}, Bottom}}) {
        target->SetPosition({place.x, place.y, 0});
        Wait(0.05f);
        auto bubble = tooltip->holder->WorldRect(), arrow = tooltip->Arrow->WorldRect(), meant = target->WorldRect();
        EXPECT_GE(bubble.min.x, 0) << place.x;
        EXPECT_LE(bubble.max.x, 1080) << place.x;
        EXPECT_NEAR(arrow.Centre().x, place.x, place.x == 540 ? 0.5f : 90) << place.x;
        EXPECT_NEAR(side == Top ? arrow.min.y - meant.max.y : meant.min.y - arrow.max.y, 0, 0.5f) << place.x;
    }
    for (auto [place, side] : {Case{{540, 900}, Bottom}, {{540, 150}, Top}}) {
        target->SetPosition({place.x, place.y, 0});
        tooltip = TooltipMessagePopup::Show(*target, Bottom, "text");
        Wait(0.4f);
        EXPECT_EQ(tooltip->holder->Position().y > place.y, side == Top) << place.y;
    }
}

TEST_F(Tooltips, CloseAtNextTouchOrWhenTargetIsDestroyed) {
    target->Add<AtlasImage>();
    target->Add<TooltipTarget>()->locTerm = "btn_claim_title";
    auto at = target->Position().Flat();
    Wait(0.1f);
    for (int i = 0; i < 3; ++i) {  // each tap closes the last one and opens a new one
        Input::Tap(at);
        Wait(0.4f);
        EXPECT_EQ(Open(), 1);
    }
    Input::Press(0, {5, 5});
    Wait(0.05f);
    Input::Release(0, {5, 5});
    EXPECT_EQ(Open(), 0);
    // A tap also closes a tooltip whose button is still growing, because the player can't have meant that button.
    ProfileInfoTooltip::Show(User(), *target, TooltipPosition::Top);
    Wait(0.05f);
    Input::Tap({5, 5});
    Wait(0.05f);
    EXPECT_EQ(Open(), 0);
    Input::Tap(at);
    Wait(0.1f);
    EXPECT_EQ(Open(), 1);
    target->Destroy();
    Wait(0.1f);
    EXPECT_EQ(Open(), 0);
}

TEST_F(Tooltips, FitAllRewardsIntoTheirBubble) {
    for (int count : {1, 3, 5, 6, 10}) {
        Rewards rewards(static_cast<size_t>(count - 1), {RewardType::Broom, 1, 0, {}});
        rewards.push_back({RewardType::Lives, 1, 0, {}});  // not shown
        rewards.push_back({RewardType::Coins, 1500, 0, {}});
        auto tooltip = RewardContainerTooltip::ShowDefaultTooltip(rewards, *target, TooltipPosition::Top, count == 3 ? "title" : "");
        Wait(0.4f);
        EXPECT_EQ(tooltip->gridLayout->Object().ChildCount(), count);
        auto bubble = tooltip->holder->WorldRect();
        for (auto& cell : tooltip->gridLayout->Object().Children()) {
            EXPECT_GT(cell->WorldRect().min.x, bubble.min.x + 14) << count;
            EXPECT_GT(cell->WorldRect().min.y, bubble.min.y + 40) << count;
            EXPECT_LT(cell->WorldRect().max.x, bubble.max.x - 14) << count;
            EXPECT_LT(cell->WorldRect().max.y, bubble.max.y - 8) << count;
        }
        tooltip->Close();
    }
}

TEST_F(Tooltips, HallOfFameListsOnlyWonEvents) {
    HallOfFameLeaderboardUser winner;
    EXPECT_FALSE(HallOfFameTooltip::Show(winner, *target, TooltipPosition::Top));
    winner.cupWon = 12;
    winner.walkingPathWon = 1;
    auto tooltip = HallOfFameTooltip::Show(winner, *target, TooltipPosition::Top);
    std::string shown;
    for (auto& event : tooltip->Object().FindAllInSubtree<HallOfFameTooltipCompetitionContainer>())
        shown += event->Object().Name() + " " + event->pointsLabel->text + " ";
    EXPECT_EQ(shown, "Cup x12 Path x1 ");
    tooltip->Close();
}

TEST_F(Tooltips, RewardBoxWaitsForTapAndClosesEvenWhenEmpty) {
    auto popups = [] { return PopupManager::Instance().NumOfPopups(); };
    for (auto& rewards : {Rewards{{RewardType::Broom, 1, 0, {}}}, Rewards{}}) {
        auto box = OpenRewardBoxPopup::Show("gift_box_1", {}, rewards);
        Wait(0.8f);
        Input::Tap({540, 300});  // the box is still flying
        Wait(0.6f);
        ASSERT_TRUE(box);
        Input::Tap({540, 300});
        EXPECT_FALSE(box);
        EXPECT_EQ(popups(), rewards.empty() ? 0 : 1);
        Wait(1);
        PopupManager::Instance().RemoveAllPopups();
    }
}
}  // namespace

TEST(BonusTooltip, ListsMultipliersOfNextLevel) {
    RestlessHomePlayer player;
    auto hear = [](CupType kind) {
        auto news = Json::Object();
        news.Set("solitaireCup", Json::Parse(ToJson(SolitaireCup{.id = 3, .endTimestamp = INT64_MAX, .cupType = kind})));
        SolitaireCupModel::Instance().OnSyncResponse({std::move(news)});
    };
    auto shown = [&] {
        auto tooltip = BonusRewardTooltip::Show(player.world.SceneRoot(), TooltipPosition::Top);
        std::string factors;
        for (auto& event : tooltip->Object().FindAllInSubtree<BonusRewardTooltipSingleContainer>())
            if (event->Object().IsActive())
                factors += Compose(event->Object().Name(), " ", event->lblMultiplier->text);
        tooltip->Close();
        return factors;
    };
    auto& journey = UserJourneySettings::Instance().levelJourneySettingsList;
    auto hard = std::find_if(journey.begin(), journey.end(), [](auto& level) { return level.UserDifficulty == LevelDifficulty::Hard; });
    ProgressionModel::Instance().ReachLevel(static_cast<int>(hard - journey.begin()) + 1);
    hear(CupType::ScoreMultiplier);
    EXPECT_EQ(shown(), Compose("ButtonJar x", GeneralSettings::Instance().hardLevelMultiplier));
    hear(CupType::LevelWin);  // each level is worth the same there
    EXPECT_EQ(shown(), "");
    Reward{RewardType::RewardsMultiplier, 2, 60, {}}.Assign(RewardSource::Debug);
    EXPECT_EQ(shown(), "Cup x2");
}
