#include "Customer.h"
#include "Engine/Scene/Canvas.h"
#include "Features/LuckyMail/LuckyMailModel.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Records/Rewards/RewardSource.h"
#include "View/LiveEvents/LiveEventTutorialComponent.h"
#include "View/Tutorials/TutorialHighlight.h"

#include <algorithm>

namespace {
struct Game {
    const char* event;
    TutorialStep step;

    bool IsExplained() const { return TutorialModel::Instance().IsTutorialFinished(step, true); }
};
constexpr Game Games[] = {{"luckyMail", TutorialStep::LuckyMail},
                          {"luckyGuess", TutorialStep::LuckyGuess},
                          {"blackJack", TutorialStep::BlackJackIntroduction},
                          {"hiddenGarden", TutorialStep::HiddenGardenIntroduction},
                          {"balloonHunt", TutorialStep::BalloonHuntIntroduction},
                          {"happyMeal", TutorialStep::HappyMealIntroduction}};

// A player who has just unlocked these games, and hasn't seen their explanations.
class Newcomer : public Customer {
public:
    explicit Newcomer(const std::vector<std::string>& events) : Customer(events) {
        UserData::Current->Get<TutorialDefinition>().CompletedTutorials.clear();
        ComeHome({});
    }

    // Taps what an arrow points at, or closes a message. Returns false if nothing is being explained.
    bool Follow() {
        for (auto* canvas : Canvas::All())
            if (canvas->overrideSorting && canvas->sortingOrder == TutorialOverlay::SortingOrder + 1) {
                Tap(canvas->Object());
                return true;
            }
        auto messages = PopupManager::Instance().GetPopup<LiveEventTutorialComponent>();
        if (messages && messages->step1->IsActive())  // step1 is the box for all messages, hidden between two of them
            Tap(*messages->step1);
        return static_cast<bool>(messages);
    }
    void ExpectHomeWithoutTutorial() {
        PopupManager::Instance().RemoveAllPopups();  // the popup of Lucky Mail can't be closed in another way
        WaitUntilIdle();
        EXPECT_TRUE(Input::IsEnabled());
        EXPECT_FALSE(TutorialOverlay::Instance().IsOpen());
        EXPECT_FALSE(Follow());  // there is no arrow or message left to tap
        for (auto& game : Games)
            EXPECT_FALSE(TutorialModel::Instance().IsTutorialInProgress(game.step)) << game.event;
        TapPlay();
        EXPECT_TRUE(PopupManager::Instance().GetPopup<StartLevelPopup>());
        EXPECT_EQ(errors, "");
    }
};
}  // namespace

TEST(GameTutorials, FinishWhenPlayerFollowsThem) {
    for (auto& game : Games) {
        SCOPED_TRACE(game.event);
        Newcomer player({game.event});
        for (int i = 0; i < 120 && !game.IsExplained(); ++i) {
            player.Follow();
            player.Wait(0.5f);
        }
        EXPECT_TRUE(game.IsExplained());
        player.ExpectHomeWithoutTutorial();
    }
}

// While a hint leads to a game, the player can't touch anything else. So the hint must disappear when the game ends.
TEST(GameTutorials, CloseWhenTheirGameEnds) {
    Newcomer player({"luckyMail"});
    for (int i = 0; i < 40 && !TutorialOverlay::Instance().IsOpen(); ++i)
        player.Wait(0.5f);
    ASSERT_TRUE(TutorialOverlay::Instance().IsOpen());
    LuckyMailModel::Instance().Info()->EndTimestamp = 1;
    player.Wait(1);
    player.ExpectHomeWithoutTutorial();
}

// The player has paid for the cards on the table, and the tutorial would remove them.
TEST(GameTutorials, TwentyOneWaitsForEmptyTable) {
    Newcomer player({"blackJack"});
    auto& game = BlackJackModel::Instance();
    Reward{RewardType::BlackJackCurrency, 5, 0, {}}.Assign(RewardSource::Debug);
    game.Deal();
    player.ComeHome({});
    player.Wait(10);
    EXPECT_FALSE(player.Follow());
    EXPECT_EQ(game.State()->Table.size(), 1u);
    game.CashOut();
    player.ComeHome({});
    player.Wait(10);
    EXPECT_TRUE(player.Follow());
}

TEST(GameTutorials, LeaveHomeUsableAfterRandomTaps) {
    std::vector<std::string> events;
    for (auto& game : Games)
        events.emplace_back(game.event);
    Newcomer player(events);
    for (int i = 0; i < 600; ++i) {
        if (player.random.Range(0, 3) > 0 || !player.Follow())
            player.DoRandomAction();
        if (player.random.Range(0, 30) == 0)
            PopupManager::Instance().RemoveAllPopups();
        float untouchable = 0;
        for (player.Wait(0.3f); !Input::IsEnabled() && untouchable < 10; untouchable += 0.1f)
            player.Wait(0.1f);
        ASSERT_LT(untouchable, 10);
    }
    PopupManager::Instance().RemoveAllPopups();
    player.WaitUntilIdle();  // the remaining explanations wait until the player is at home
    for (int calm = 0, steps = 0; calm < 10 && steps < 300; ++calm, ++steps) {
        if (player.Follow())
            calm = 0;
        else
            player.ClosePopup();
        player.Wait(0.5f);
    }
    player.ExpectHomeWithoutTutorial();
}
