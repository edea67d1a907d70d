#include "Features/Family/FamilyModel.h"
#include "RestlessHomePlayer.h"
#include "Utility/Time/Millis.h"
#include "View/Family/FamilyPopup.h"

namespace {
using enum FamilyCharacterId;

// A player whose family has moved in, with 10 sticky notes for a chest that needs 12.
class FamilyPlayer : public RestlessHomePlayer {
public:
    FamilyPlayer() {
        for (auto& person : settings->Characters)
            person.StartReviveCost = 300;
        ProgressionModel::Instance().ReachLevel(100);
        UserStateModel::Instance().Initialize({});
        family.UnlockFamily();
        for (auto id : family.Characters())
            family.UnlockCharacter(id);
        // The next chest needs 12 sticky notes, and the player has 10. So a single quest, which brings 5, opens it.
        Data().QuestMilestone->Target = 12;
        wallet.Wallet().QuestWallet.StickyNotes = 10;
        ComeHome({});
        WaitUntilIdle();
    }

    static FamilyData& Data() { return UserStateModel::Instance().Data->Get<FamilyData>(); }
    QuestData& QuestOf(FamilyCharacterId id) { return const_cast<QuestData&>(*family.Find(id)->QuestData); }
    void CompleteQuest(FamilyCharacterId id) {
        auto& wish = QuestOf(id);
        wish.Progress = wish.Target;
        wish.RerollTimestamp = 0;
        wish.ExpirationTimestamp = GameTime::UtcNowTimestamp() + Millis::Hour;
        wish.Reward = {.RewardType = RewardType::StickyNotes, .Amount = 5};
    }
    FamilyCharacterRenderer& Open(FamilyCharacterId id) {
        FamilyPopup::Show();
        Wait(1);
        for (auto& card : PopupManager::Instance().Object().FindAllInSubtree<FamilyCharacterRenderer>())
            if (card->CharacterId() == id)
                return *card;
        throw std::runtime_error("there is no card of that name");
    }
    int Notes() { return wallet.Wallet().QuestWallet.StickyNotes; }
    Ref<RewardsPopup> Chest() { return PopupManager::Instance().GetPopup<RewardsPopup>(); }

    OwnSettings<FamilySettings> settings;
    FamilyModel& family = FamilyModel::Instance();
    WalletModel& wallet = WalletModel::Instance();
};
}  // namespace

TEST(FamilyPopup, OpensChestWhenTreatBringsEnoughNotes) {
    FamilyPlayer player;
    player.CompleteQuest(Grandma);
    auto& card = player.Open(Grandma);
    for (int i = 0; i < 2; ++i)
        player.Tap(card.btnClaim->Object());
    EXPECT_EQ(player.Notes(), 15);
    player.Wait(2);
    ASSERT_TRUE(player.Chest());
    EXPECT_EQ(player.Notes(), 3);
    player.WaitUntilIdle();
    player.ExpectHome();
}

TEST(FamilyPopup, OpensChestNextTimeWhenClosedTooEarly) {
    FamilyPlayer player;
    player.CompleteQuest(Grandma);
    player.Tap(player.Open(Grandma).btnClaim->Object());
    player.Wait(0.2f);
    player.ClosePopup();
    player.Wait(1);
    EXPECT_EQ(player.Notes(), 15);
    player.Open(Grandma);
    EXPECT_TRUE(player.Chest());
    EXPECT_EQ(player.Notes(), 3);
}

TEST(FamilyPopup, TakesNoCoinsForRerollThatIsOver) {
    FamilyPlayer player;
    for (auto id : player.family.Characters())
        player.QuestOf(id).StartReroll();
    player.QuestOf(Grandma).RerollTimestamp -= 1000;  // so that she comes first
    auto& card = player.Open(Grandma);
    ASSERT_TRUE(card.btnBuy->Object().IsActive());
    auto& coins = player.wallet.Wallet().Coins.Amount;
    coins = 299;
    player.Tap(card.btnBuy->Object());
    EXPECT_TRUE(PopupManager::Instance().GetPopup<ShopPopup>());
    player.Wait(1);
    player.ClosePopup();
    player.Wait(2);

    coins = 600;
    player.QuestOf(Grandma).RerollTimestamp = player.QuestOf(Grandma).ExpirationTimestamp = GameTime::UtcNowTimestamp() - 1;
    player.Tap(card.btnBuy->Object());
    EXPECT_EQ(coins, 600);
    EXPECT_FALSE(card.btnBuy->Object().IsActive());
    player.QuestOf(Grandma).StartReroll();
    for (int i = 0; i < 3; ++i) {  // a player who goes on tapping after a treat hasn't seen the price
        player.Wait(1.1f);
        player.Tap(card.btnBuy->Object());
        EXPECT_EQ(coins, 600);
    }
    player.Wait(1.6f);
    for (int i = 0; i < 2; ++i)
        player.Tap(card.btnBuy->Object());
    EXPECT_EQ(coins, 300);
}

TEST(FamilyPopup, GivesEachTreatOnceWithRandomTaps) {
    FamilyPlayer player;
    int given = 0, fulfilled = 0;
    struct : RoutineOwner {
    } witness;
    player.family.OnClaimedTreat.Subscribe(witness, [&](auto) { ++given; });
    player.family.OnBuyTreat.Subscribe(witness, [&](auto id) { player.QuestOf(id).Target = 1000; });  // so that no level fulfils it
    for (int round = 0; round < 25; ++round) {
        if (!MainScreenController::Instance)
            player.WaitUntilIdle();
        for (auto id : player.family.Characters())
            if (!player.family.Find(id)->CanClaim()) {
                player.CompleteQuest(id);
                ++fulfilled;
            }
        FamilyPopup::Show();  // closes again if a level begins now
        player.Wait(1);
        for (int i = 0; i < 12; ++i)
            player.DoRandomAction();
    }
    player.WaitUntilIdle();
    int waiting = 0;
    for (auto id : player.family.Characters())
        waiting += player.family.Find(id)->CanClaim();
    EXPECT_GT(given, 5);
    EXPECT_LE(given + waiting, fulfilled);
    player.ExpectHome();
}
