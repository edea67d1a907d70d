#include "Engine/Input/Input.h"
#include "Engine/Scene/World.h"
#include "Engine/Sound/Sound.h"
#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/LevelDigest.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"
#include "View/Level/Cards/TwoSidedCardViewRenderer.h"
#include "View/Level/LevelStarter.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/AlertPopup.h"

#include "../Archive.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {
std::string errors;

// Somebody who plays a level on the screen, with a finger.
class Player {
public:
    explicit Player(int level) : random(static_cast<uint64_t>(level)) {
        FileUtils::SetDataFolder(::testing::TempDir() + "level-screen");
        Sound::UseNoDevice();
        errors.clear();
        SetLogListener([](LogLevel logLevel, std::string_view text) {
            if (logLevel == LogLevel::Error)
                errors += std::string(text) + "\n";
        });
        auto& user = UserStateModel::Instance();
        user.Data = std::make_unique<UserData>();
        user.Data->ProgressionData.currentUserJourneyLevel = 101;
        user.Initialize({});
        WalletModel::Instance().AddUndo(1000);
        LevelStarter::StartLevelFile(level);
        Step();
        screen = world.SceneRoot().FindAllBelow<LevelViewController>().at(0);
        WaitFor([&] { return screen->AnimationIntroFinished; });
    }
    ~Player() { SetLogListener(nullptr); }

    SolitaireEngine& Engine() { return screen->SolitaireEngine(); }
    void Step(float seconds = 0.05f) { world.Step(seconds); }
    void Wait(float seconds) {
        for (float time = 0; time < seconds; time += 0.05f)
            Step();
    }
    template <class Condition>
    void WaitFor(Condition condition) {
        for (int i = 0; i < 600 && !condition(); ++i)
            Step();
        EXPECT_TRUE(condition()) << "nothing happens any more";
    }
    void WaitForRest() {
        WaitFor([&] { return screen->ActiveActions().empty(); });
        Wait(0.6f);
    }

    void Tap(SceneObject& object) { Input::Tap(object.WorldRect().Centre()); }
    void TapCard(int32_t id) { Tap(screen->GetCardViewRenderer(id)->Object()); }
    void Draw() { Tap(*world.SceneRoot().FindBelow("Stock")); }
    void Undo() { Tap(screen->undoViewController->Object()); }

    void PlayBestMove() {
        CardActions actions;
        BestMove::GetAvailableActions(Engine(), actions);
        auto best = BestMove::GetBestCardAction(Engine(), actions);
        if (best.action)
            TapCard(best.action->BaseCard.Id);
        else if (!Engine().StockController.IsStockEmpty())
            Draw();
        else
            GiveUp();
    }
    void GiveUp() {
        WaitForRest();
        if (screen->IsSettled())
            return;
        Tap(*world.SceneRoot().FindBelow("EndGame"));
        Wait(0.5f);
        Tap(PopupManager::Instance().GetPopup<AlertPopup>()->confirmButton->Object());
    }

    // What is seen is what is true.
    void ExpectTruth() {
        EXPECT_TRUE(screen->levelTableViewController->CanPlayAction());
        EXPECT_FALSE(screen->stockViewController->Lock.IsHeld());
        EXPECT_FALSE(screen->undoViewController->Lock.IsHeld());
        auto table = screen->levelTableViewController->myTransform;
        for (auto* card : Engine().TableController.GetTableCards()) {
            auto view = screen->GetCardViewRenderer(card->Id);
            EXPECT_EQ(view->Object().Parent(), table) << "card " << card->Id;
            EXPECT_LT((view->Object().LocalPosition() - card->GetPosition()).Length(), 0.5f) << "card " << card->Id;
            EXPECT_EQ(view->Object().Find<TwoSidedCardViewRenderer>()->IsUp(), card->IsOpen()) << "card " << card->Id;
            EXPECT_FLOAT_EQ(view->Object().LocalScale().x, 1) << "card " << card->Id;
        }
        int index = 0;
        for (auto* card : Engine().WastePileController.WasterCards) {
            auto view = screen->stockViewController->GetWastedCardViewRendererById(card->Id);
            ASSERT_TRUE(view) << "card " << card->Id;
            EXPECT_EQ(view->Object().Parent(), screen->stockViewController->wasteCardHolder);
            EXPECT_EQ(view->Object().SiblingIndex(), index++) << "card " << card->Id;
            EXPECT_LT(view->Object().LocalPosition().Length(), 0.5f) << "card " << card->Id;
        }
        index = 0;
        for (auto* card : Engine().StockController.GetStockCards())
            EXPECT_EQ(screen->stockViewController->GetStockCardViewRendererById(card->Id)->Object().SiblingIndex(), index++);
        EXPECT_EQ(errors, "");
    }

    World world;
    Ref<LevelViewController> screen;
    FreeRandom random;
};

// Moves are taken back at random, and once all of them.
void PlayToTheEnd(Player& player) {
    auto start = DescribeLevel(player.Engine());
    for (int moves = 0; !player.screen->IsSettled() && moves < 300; ++moves) {
        if (player.random.Range(0, 5) == 0)
            player.Undo();
        else
            player.PlayBestMove();
        // Mostly without waiting for what flies; now and then until all lies still.
        if (moves % 8 == 7 && !player.screen->IsSettled()) {
            player.WaitForRest();
            if (!player.screen->IsSettled())
                player.ExpectTruth();
        } else {
            player.Wait(0.25f);
        }
        if (moves == 30 && !player.screen->IsSettled()) {
            player.WaitForRest();
            for (int left = 100; left > 0 && player.Engine().UndoLogicController.HasActions() && !player.screen->IsSettled(); --left) {
                player.Undo();
                player.Wait(0.7f);
            }
            player.WaitForRest();
            player.ExpectTruth();
            EXPECT_EQ(DescribeLevel(player.Engine()), start);
        }
    }
    EXPECT_TRUE(player.screen->IsSettled()) << DescribeLevel(player.Engine());
    player.WaitFor([] { return static_cast<bool>(PopupManager::Instance().GetPopup<AlertPopup>()); });
    EXPECT_EQ(errors, "");
}
}  // namespace

TEST(LevelScreen, PlaysEveryLevelToItsEnd) {
    for (int level = 1; level <= 30 && !testing::Test::HasFailure(); ++level) {
        SCOPED_TRACE(level);
        Player player(level);
        PlayToTheEnd(player);
    }
}

TEST(LevelScreen, PlaysWithIceAndDough) {
    constexpr int Level = 901;
    std::ifstream file("tests/View/IceAndDough.json");
    std::string text(std::istreambuf_iterator<char>(file), {});
    AssetBundleManager::Register(AssetBundleManager::LevelBundleName, AssetBundle::Open(Zip({{Compose("Level", Level, ".json"), text}})));
    Player player(Level);
    PlayToTheEnd(player);
    AssetBundleManager::Register(AssetBundleManager::LevelBundleName, nullptr);
}
