#include "Customer.h"
#include "../SmallAlbum.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Features/Collection/CollectionModel.h"
#include "Features/Daily/DailyBonusModel.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"

namespace {
using Names = std::vector<std::string>;

// Somebody at home whom the server has told of an album of three pictures.
class Collector : public Customer {
public:
    Collector() : Customer({}) {
        SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");
        LoginResponse login;
        login.puzzleCollection = SmallAlbum(7, GameTime::UtcNowTimestamp() + 56 * Day);
        UserStateModel::Instance().Data->Get<std::optional<PuzzleCollectionState>>().reset();
        album.Initialize(login, *UserStateModel::Instance().Data);
        GameTime::SetServerTimeInitialized(false);
        ComeHome({});
    }
    ~Collector() {
        album.Initialize({}, *UserStateModel::Instance().Data);
        GameTime::SetServerTimeInitialized(false);
        GameTime::Initialize();
    }
    void Begin() {
        SeeWhatOpens();
        album.MarkSetAsSeen(album.State()->Sets.front());
    }
    void ExpectCalm() {
        ComeToRest();
        TapPlay();
        EXPECT_TRUE(PopupManager::Instance().GetPopup<StartLevelPopup>());
        EXPECT_EQ(errors, "");
    }
    static Reward Open(Reward pack) {
        pack.Assign(RewardSource::Debug);
        return pack;
    }

    static constexpr int64_t Day = 24 * 3'600'000;
    CollectionModel& album = CollectionModel::Instance();
    WalletModel& wallet = WalletModel::Instance();
};
}  // namespace

TEST(Album, IsOfferedAtHomeAndBeginsWithAPack) {
    Collector player;
    EXPECT_EQ(player.SeeWhatOpens(), (Names{"NewCollectionStartPopup", "CollectionPuzzlePieceRewardsPopup"}));
    EXPECT_EQ(player.album.GetFoundPieces(), 2);
    player.ComeHome({});
    EXPECT_EQ(player.SeeWhatOpens(), Names{});
    EXPECT_EQ(errors, "");
}

TEST(Album, CelebratesOneThingAfterTheOtherAndThenOffersTheNext) {
    Collector player;
    player.Begin();
    FindAllBut(*player.album.State(), {{3, 12}});
    auto coins = player.wallet.Coins();
    auto pieces = player.Open(Pack(3, RewardType::CollectionNewPiece)).ClaimedCollectionPieces;
    EXPECT_EQ(std::count_if(pieces.begin(), pieces.end(), [](auto& piece) { return piece.Duplicates == 0; }), 1);
    EXPECT_EQ(player.SeeWhatOpens(), (Names{"CollectionPuzzlePieceRewardsPopup", "CollectionSetCompletedPopup", "CollectionCompletedPopup",
                                            "NewCollectionStartPopup", "CollectionPuzzlePieceRewardsPopup"}));
    EXPECT_EQ(player.wallet.Coins(), coins + 300 + 1000);
    EXPECT_EQ(player.album.GetFoundPieces(), 2);
    player.ExpectCalm();
}

// Whoever leaves before the next album is offered is greeted by the feast again.
TEST(Album, OffersTheNextOnlyAtHome) {
    Collector player;
    player.Begin();
    FindAllBut(*player.album.State(), {});
    player.album.State()->ShowMainRewardsFlow = true;
    for (int returns = 0; returns < 2; ++returns) {
        player.ComeHome({});
        player.WaitFor([] { return PopupManager::Instance().NumOfPopups() > 0; });
        auto feast = PopupManager::Instance().TopPopup();
        EXPECT_EQ(ClassNameOf(*feast), "CollectionCompletedPopup");
        player.WaitFor([&] {
            player.ClosePopup();
            return !feast;
        });
        player.Tap(*player.FindShown("Settings"));
        player.Wait(6);
        EXPECT_EQ(PopupManager::Instance().NumOfPopups(), 0);
    }
    player.Tap(*player.FindShown("Home"));
    EXPECT_EQ(player.SeeWhatOpens().front(), "NewCollectionStartPopup");
    EXPECT_EQ(errors, "");
}

TEST(Album, SaysFarewellOnceWhenItEnds) {
    Collector player;
    player.Begin();
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + 57 * Collector::Day, 0);
    DailyBonusModel::Instance().Claim();  // or it would come in between
    auto coins = player.wallet.Coins();
    Names seen;
    for (int returns = 0; returns < 5; ++returns) {
        player.ComeHome({});
        for (auto& name : player.SeeWhatOpens())
            if (name.find("Collection") != std::string::npos)
                seen.push_back(name);
    }
    EXPECT_EQ(seen, Names{"CollectionEndedPopup"});
    EXPECT_EQ(player.wallet.Coins(), coins);
    EXPECT_FALSE(player.album.CanBeUsedInRewards());
}

TEST(Album, PacksOpenOnceWhoeverHandsThemOut) {
    Collector player;
    player.Begin();
    Rewards gifts{Pack(2), Reward::FromCoins(50), Pack(3), Pack(1)};
    for (auto& gift : gifts)
        gift.Assign(RewardSource::Debug);
    gifts.back().ClaimedCollectionPieces.clear();  // as from a server that has none
    RewardsPopup::Show(gifts, player.Header());
    player.TakeRewards();
    auto popup = PopupManager::Instance().GetPopup<CollectionPuzzlePieceRewardsPopup>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->rewardCnt->Object().ChildCount(), 2);
    EXPECT_EQ(popup->gridLayout->Object().ChildCount(), 5);
    EXPECT_EQ(player.SeeWhatOpens(), Names{"CollectionPuzzlePieceRewardsPopup"});

    player.Open(Pack(4));
    player.Open(Pack(2));
    player.Wait(3);
    popup = PopupManager::Instance().GetPopup<CollectionPuzzlePieceRewardsPopup>();
    ASSERT_TRUE(popup) << "by itself";
    EXPECT_EQ(popup->gridLayout->Object().ChildCount(), 6);
    EXPECT_EQ(player.SeeWhatOpens(), Names{"CollectionPuzzlePieceRewardsPopup"});
    player.ExpectCalm();
}

TEST(Album, WithstandsTheRestless) {
    SeededRun run;
    Collector player;
    std::map<std::pair<int, int>, int> paid;
    int completions = 0;
    player.album.OnSetCompleted.Subscribe(Everybody(), [&](auto& set) { ++paid[{player.album.State()->NumCompletion, set.Id}]; });
    player.album.OnAlbumCompleted.Subscribe(Everybody(), [&] { ++completions; });
    for (int round = 0; round < 5; ++round) {
        for (int i = 0; i < 25; ++i) {
            if (i % 4 == 0)
                player.Open(Pack(player.random.Range(1, 9)));
            player.DoAnything();
        }
        player.ExpectCalm();
    }
    player.album.OnSetCompleted.Unsubscribe(Everybody());
    player.album.OnAlbumCompleted.Unsubscribe(Everybody());
    for (auto& [set, times] : paid)
        EXPECT_EQ(times, 1) << "picture " << set.second;
    EXPECT_EQ(completions, player.album.State()->NumCompletion);
    EXPECT_GT(paid.size(), 0u);
}
