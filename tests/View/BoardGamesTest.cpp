#include "Customer.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Records/Rewards/RewardSource.h"
#include "View/HappyMeal/HappyMealDeck.h"
#include "View/HappyMeal/HappyMealPopup.h"
#include "View/HappyMeal/HappyMealShelf.h"
#include "View/HiddenGarden/HiddenGardenBed.h"
#include "View/HiddenGarden/HiddenGardenPopup.h"
#include "View/HiddenGarden/HiddenGardenPot.h"

namespace {
// A player of Secret Recipe or the Hidden Garden, with plenty of jars or gloves.
class BoardPlayer : public Customer {
public:
    enum class Game { Recipe, Garden };
    static constexpr Game Games[] = {Game::Recipe, Game::Garden};

    explicit BoardPlayer(Game game) : Customer({NameOf(game)}), game(game) {
        Reward{game == Game::Recipe ? RewardType::RainbowJar : RewardType::Gloves, 1000, 0, {}}.Assign(RewardSource::Debug);
        WaitUntilIdle();
        Open();
    }
    static const char* NameOf(Game game) { return game == Game::Recipe ? "happyMeal" : "hiddenGarden"; }
    MiniGameModel& Model() {
        return game == Game::Recipe ? static_cast<MiniGameModel&>(HappyMealModel::Instance()) : HiddenGardenModel::Instance();
    }
    void Open() {
        board = game == Game::Recipe ? Ref<Popup>(HappyMealPopup::Show()) : Ref<Popup>(HiddenGardenPopup::Show());
        Wait(1);
    }
    // Taps any jar that is left, or any closed tile.
    void Move() {
        std::vector<SceneObject*> places;
        for (auto& jar : board->Object().FindAllInSubtree<HappyMealDeckJarRenderer>())
            if (!jar->Jar.Used)
                places.push_back(&jar->Object());
        for (auto& tile : board->Object().FindAllInSubtree<HiddenGardenCellRenderer>())
            if (!tile->IsOpen())
                places.push_back(&tile->Object());
        if (!places.empty())
            Tap(*random.Pick(places));
    }
    // Closes popups until the board is on top. A page takes a while to turn.
    void ReturnToBoard() {
        for (int calm = 0; calm < 10; ++calm) {
            Wait(1);
            if (PopupManager::Instance().TopPopup() != board && board) {
                ClosePopup();
                calm = 0;
            }
        }
        if (!board)
            Open();
    }
    // Checks that the popup looks like a newly opened one. Ignores the shelves with the player's earlier tries: if the player repeats a
    // try, the open popup adds no shelf for it, but a new popup does.
    void ExpectScreenMatchesRules() {
        ReturnToBoard();
        if (game == Game::Recipe && HappyMealModel::Instance().State()->FullyCompleted)
            return;  // a finished game can't be opened again
        auto shown = board;
        Open();
        for (auto* part : {"Jars", "Book", "SoupPot", "RainbowJars", "GoalBar", "BoardPlace", "Pots", "Gloves"})
            if (auto before = shown->Object().FindDescendant(part)) {
                EXPECT_EQ(SameLook::Difference(*before, *board->Object().FindDescendant(part)), "") << part;
            }
        shown->Close();
        Wait(1);
    }

    const Game game;
    Ref<Popup> board;
};
}  // namespace

TEST(BoardGames, PopupMatchesModelFromFirstToLastMove) {
    for (auto game : BoardPlayer::Games) {
        BoardPlayer player(game);
        for (int move = 0; move < 1000 && player.Model().ShowEvent(); ++move) {
            player.Move();
            player.Wait(0.6f);
            if (move % 25 == 0 && player.Model().ShowEvent())  // a finished game can't be opened again
                player.ExpectScreenMatchesRules();
            if (game == BoardPlayer::Game::Garden && move % 10 == 0)
                for (auto& pot : player.board->Object().FindAllInSubtree<HiddenGardenPotRenderer>())
                    if (pot->btnClaim->IsActive()) {
                        player.Tap(pot->Object());
                        player.Tap(pot->Object());
                    }
        }
        EXPECT_FALSE(player.Model().ShowEvent());
        if (game == BoardPlayer::Game::Recipe) {
            player.ClaimRewards();  // the gifts for the whole book
            player.Wait(1);
            Input::Tap(World::Get().ScreenSize() * 0.5f);
            EXPECT_FALSE(player.board);
        }
        EXPECT_EQ(errors, "");
    }
}

TEST(BoardGames, PopupMatchesModelAfterRandomTapsAndEndOfEvent) {
    for (auto game : BoardPlayer::Games) {
        BoardPlayer player(game);
        int64_t id = player.Model().Id();
        for (int i = 0; i < 400; ++i) {
            if (i == 200)
                player.Receive({BoardPlayer::NameOf(game)}, 120);
            if (i == 300)
                player.Receive({BoardPlayer::NameOf(game)}, 0);
            if (!player.board)
                player.Open();
            if (i % 2)
                player.Move();
            else
                Input::Tap(player.AnyButton());
            player.Wait(static_cast<float>(player.random.Range(1, 10)) * 0.1f);
            if (player.random.Range(0, 8) == 0)
                player.ClosePopup();
        }
        player.ExpectScreenMatchesRules();
        player.board->Close();
        player.Receive({BoardPlayer::NameOf(game)}, 180);
        EXPECT_NE(player.Model().Id(), id);
        EXPECT_LE(player.Model().Currency(), 3);
        EXPECT_EQ(errors, "");
    }
}

TEST(BoardGames, IgnoreMovesWithoutCurrency) {
    for (auto game : BoardPlayer::Games) {
        BoardPlayer player(game);
        Reward{game == BoardPlayer::Game::Recipe ? RewardType::RainbowJar : RewardType::Gloves, -player.Model().Currency(), 0, {}}.Assign(
            RewardSource::Debug);
        player.board->Close();
        player.Open();
        for (int i = 0; i < 3; ++i)
            player.Move();
        player.Wait(1);
        EXPECT_EQ(player.Model().Currency(), 0);
        player.ExpectScreenMatchesRules();
        EXPECT_EQ(errors, "");
    }
}
