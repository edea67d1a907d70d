#include "Collector.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "View/Rewards/RewardsPopup.h"

#include "Engine/Frame/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Sound/Sound.h"
#include "Engine/Tweens/Tween.h"
#include "Features/PiggyBank/PiggyBankState.h"
#include "Model/UserData.h"
#include "Utility/Random/Random.h"
#include "Utility/Resources.h"
#include "View/Collection/CollectionCompletedPopup.h"
#include "View/Collection/CollectionSetCompletedPopup.h"
#include "View/Common/ShopUtil.h"
#include "View/PiggyBank/PiggyBankRewardPopup.h"
#include "View/Rewards/OpenRewardBoxPopup.h"
#include "View/Rewards/RewardViewUtility.h"
#include "View/WalkingPath/WalkingPathPopups.h"

#include <gtest/gtest.h>

namespace {
using T = RewardType;

Reward Of(T type, int amount, int minutes = 0) { return {type, amount, minutes, {}}; }

// The header of the home screen, with a coin counter that is credited before anything is shown. There is no player, because the header
// would follow that player's wallet.
class RewardsScreen : public testing::Test {
protected:
    RewardsScreen() {
        Sound::UseNoDevice();
        play = SceneObject::Create("Play", world.SceneRoot());
        header = SceneObject::FromTemplate("UI/Common/ApplicationHeader", world.SceneRoot())->Get<RewardHeader>();
        header->playButton = header->playButtonTarget = play;
        popHolder = header->coinEffectController->popHolder;
        Credit(1000);
    }

    ~RewardsScreen() { UserData::Current = std::move(_player); }

    void Credit(int amount) { Counter().SetCount(coins += amount); }
    ItemDisplayer& Counter() { return *header->coinEffectController->itemDisplayer; }
    Ref<RewardsPopup> Open() { return PopupManager::Instance().GetPopup<RewardsPopup>(); }
    void Wait(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.02f)
            world.Step(0.02f);
    }
    int Flying() { return popHolder->ChildCount() + header->refillPopHolder->ChildCount(); }

    std::unique_ptr<UserData> _player = std::exchange(UserData::Current, nullptr);
    World world;
    Ref<SceneObject> play;
    Ref<RewardHeader> header;
    Ref<SceneObject> popHolder;
    int coins = 0;
};

TEST_F(RewardsScreen, CoinCounterRisesOnlyAfterCoinsWereCollected) {
    Credit(150);
    Rewards rewards{Of(T::Coins, 50), Of(T::CoinsPack, 100)};
    for (auto popup :
         {Ref<Popup>(RewardsPopup::Show(rewards, header)), Ref<Popup>(OpenRewardBoxPopup::Show("cup_reward_1", header, rewards))}) {
        EXPECT_LE(Counter().Shown(), 1000);
        popup->Close();
    }
    world.Step(0.02f);
    EXPECT_EQ(Counter().Shown(), 1150) << "the popup was closed without a tap on its button";
    auto popup = RewardsPopup::Show(rewards, header);
    EXPECT_FALSE(popup->claimButton->IsActive());
    EXPECT_EQ(Counter().Shown(), 1000);
    Wait(4);
    ASSERT_TRUE(popup->claimButton->IsActive());
    popup->OnClaim();
    EXPECT_EQ(Counter().Shown(), 1000);
    Wait(1.5f);
    EXPECT_GT(Counter().Shown(), 1000);
    EXPECT_LT(Counter().Shown(), 1150);
    Credit(-10);  // while coins fly
    Wait(6);
    EXPECT_EQ(Counter().Shown(), 1140);
    EXPECT_EQ(Counter().itemDisplay->text, "1 140");
    EXPECT_EQ(Flying(), 0);
}

TEST_F(RewardsScreen, CounterShowsHeldCoinsAsSoonAsNothingHoldsThemBack) {
    Credit(100);
    auto held = Counter().HoldBack(100);
    EXPECT_EQ(Counter().Shown(), 1000);
    { auto part = held.SplitOff(10); }
    EXPECT_EQ(Counter().Shown(), 1010);
    header->coinEffectController->CollectItem(held.SplitOff(20));
    EXPECT_EQ(Counter().Shown(), 1010);
    Wait(4);
    EXPECT_EQ(Counter().Shown(), 1030);

    auto moved = std::move(held);
    held = {};
    EXPECT_EQ(Counter().Shown(), 1030);
    held = moved.SplitOff(1000);
    EXPECT_EQ(held.Amount(), 70);
    held = Counter().HoldBack(5);
    EXPECT_EQ(Counter().Shown(), 1095);

    auto waiting = header->StartRoutine([held = std::move(held)]() -> Routine { co_await Seconds(9); });
    EXPECT_EQ(Counter().Shown(), 1095);
    waiting.Stop();
    EXPECT_EQ(Counter().Shown(), 1100);

    held = Counter().HoldBack(5);
    Counter().Object().Destroy();
    world.Step(0.02f);
    held = {};  // must not touch the counter, which has been freed
}

TEST_F(RewardsScreen, LimitsNumberOfFlyingCoins) {
    struct Case {
        int quantity;
        std::vector<int64_t> steps;
    };
    std::vector<int64_t> fortyFive(19, 2);
    fortyFive.push_back(7);
    for (auto& [quantity, steps] : {Case{45, fortyFive}, Case{5, {1, 1, 1, 1, 1}}, Case{0, {}}}) {
        std::vector<int64_t> seen;
        int64_t last = Counter().Shown();
        Credit(quantity);
        header->coinEffectController->CollectItem(quantity);
        for (int i = 0; i < 400; ++i) {
            world.Step(0.02f);
            if (Counter().Shown() != last)
                seen.push_back(Counter().Shown() - last);
            last = Counter().Shown();
        }
        EXPECT_EQ(seen, steps);
    }
    header->coinEffectController->maxItemsToCreate = 0;
    Credit(3);
    header->coinEffectController->CollectItem(3);
    Wait(3);
    EXPECT_EQ(Counter().Shown(), 1053);
}

TEST_F(RewardsScreen, CountsFlyingCoinsAtOnceWhenHeaderIsHidden) {
    Credit(45);
    header->coinEffectController->CollectItem(40);
    Wait(1);
    EXPECT_LT(Counter().Shown(), 1045);
    header->Object().SetActive(false);
    EXPECT_EQ(Counter().Shown(), 1045);
    header->coinEffectController->CollectItem(5);
    EXPECT_EQ(Counter().Shown(), 1045);
    header->Object().SetActive(true);
    Wait(1);
    EXPECT_EQ(Flying(), 0);

    header->coinEffectController->CollectItem(40);
    Wait(1);
    Counter().Object().Destroy();
    Wait(1);
    EXPECT_EQ(Flying(), 0);
}

TEST_F(RewardsScreen, CollectedRewardsFlyFromTheirPlaceInPopup) {
    auto popup = RewardsPopup::Show({Of(T::PowerUpPack, 2), Of(T::LivesUnlimited, 0, 30), Of(T::UserBadge, 1)}, header);
    Wait(4);
    auto cells = popup->RewardsHolder->Object().FindAllInSubtree<RewardRenderer>();
    ASSERT_EQ(cells.size(), 5u);
    auto before = cells[0]->Object().WorldRect();
    popup->OnClaim();
    EXPECT_FALSE(popup);
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(static_cast<bool>(cells[i]), i < 3) << i;
    auto after = cells[0]->Object().WorldRect();
    EXPECT_NEAR(after.min.x, before.min.x, 0.5f);
    EXPECT_NEAR(after.max.y, before.max.y, 0.5f);
    Wait(4);
    EXPECT_EQ(header->lifeSprite->spriteName, "header_heart_unlimited");
    EXPECT_EQ(Flying(), 0);
}

TEST_F(RewardsScreen, CollectButtonAppearsForAnyRewards) {
    auto popup = RewardsPopup::Show({Of(T::Coins, 5), Of(T::ChestLeaderboardGiftBox1, 1), Of(T::Broom, 1)}, header);
    Wait(4);
    EXPECT_EQ(popup->RewardsHolder->Object().ChildCount(), 2);
    EXPECT_TRUE(popup->claimButton->IsActive());
    popup->OnClaim();
    popup = RewardsPopup::Show({}, {}, {.term = ""});
    Wait(0.1f);
    EXPECT_TRUE(popup->claimButton->IsActive());
    popup->OnClaim();
}

// The player taps all the time, and spends coins meanwhile.
TEST_F(RewardsScreen, CoinCounterIsRightAfterRandomTaps) {
    FreeRandom random(7);
    for (int round = 0; round < 40; ++round) {
        int won = random.Range(1, 3000);
        Credit(won);
        RewardsPopup::Show({Of(T::Coins, won), Of(T::Broom, 1), Of(T::PowerUpPack, 1), Of(T::LivesUnlimited, 0, 10)}, header);
        for (int i = 0; i < 60; ++i) {
            Input::Tap({static_cast<float>(random.Range(0, 1080)), static_cast<float>(random.Range(0, 1920))});
            world.Step(0.05f);
            if (auto popup = Open(); popup && popup->claimButton->IsActive())
                Input::Tap(popup->claimButton->Position().Flat());
            if (random.Range(0, 40) == 0)
                Credit(-random.Range(0, coins));
        }
    }
    Wait(15);
    EXPECT_FALSE(Open());
    EXPECT_EQ(Counter().Shown(), coins);
    EXPECT_EQ(Flying(), 0);
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(RewardsScreen, RewardGridIsRemovedAfterLastFlight) {
    for (auto& rewards : {Rewards{}, {Of(T::Coins, 5), Of(T::Broom, 1), Of(T::Lives, 1)}}) {
        RewardViewUtility::FlyMultipleRewards(rewards, play, *play, 125);
        Wait(rewards.empty() ? 0.1f : 3);
        EXPECT_EQ(play->ChildCount(), 0);
    }
}
}  // namespace

// In all cases, the player gets the coins before the popup opens.
TEST(RewardPopups, LeaveCounterEqualToWallet) {
    Collector player;
    player.Begin();
    auto& header = player.Header();
    auto& set = player.album.State()->Sets.back();
    auto shown = [](const RewardHeader& counters) { return counters.coinEffectController->itemDisplayer->Shown(); };
    Rewards gifts{Of(T::Coins, 300), Of(T::SkipIt, 2), Of(T::CoinsPack, 50)};
    struct Case {
        const char* name;
        Rewards gifts;
        std::function<Ref<Popup>()> open;
    };
    for (auto& [name, given, open] :
         {Case{"gifts", gifts, [&] { return RewardsPopup::Show(gifts, header); }},
          {"a box", gifts, [&] { return OpenRewardBoxPopup::Show("gift_box_1", header, gifts); }},
          {"a piggy bank", {Of(T::Coins, 700)}, [&] { return PiggyBankRewardPopup::Show({.goal = 700}, header); }},
          {"a picture", {set.Reward}, [&] { return CollectionSetCompletedPopup::Show(set, header.HoldBack({set.Reward})); }},
          {"an album", {Of(T::Coins, 1000)}, [&] { return CollectionCompletedPopup::Show(header.HoldBack({Of(T::Coins, 1000)})); }}})
        for (bool isCollected : {true, false}) {
            SCOPED_TRACE(Compose(name, isCollected ? ", collected" : ", closed early"));
            auto before = player.wallet.Coins();
            for (auto gift : given)
                gift.Assign(RewardSource::Debug);
            auto popup = open();
            player.Wait(1);
            EXPECT_EQ(shown(header), before);
            if (isCollected)
                player.WaitUntilIdle();
            else
                PopupManager::Instance().RemoveAllPopups();
            player.Step();
            EXPECT_FALSE(popup);
            EXPECT_GT(player.wallet.Coins(), before);
            EXPECT_EQ(shown(header), player.wallet.Coins());
            EXPECT_EQ(header.skipItEffectController->itemDisplayer->Shown(), player.wallet.SkipItAmount());
        }

    // This popup has its own header.
    auto prize = Of(T::Coins, 900);
    auto before = player.wallet.Coins(), last = before;
    prize.Assign(RewardSource::Debug);
    auto pond = WalkingPathRewardsPopup::Show(prize, prize, {});
    player.Wait(1);
    EXPECT_EQ(shown(*pond->myHeader), before);
    player.WaitFor([&] {
        player.ClosePopup();
        last = pond ? shown(*pond->myHeader) : last;
        return !pond;
    });
    EXPECT_EQ(last, before + 900);
    EXPECT_EQ(errors, "");
}

TEST(RewardKind, RefersOnlyToExistingSpritesAndTexts) {
    SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");
    for (auto& [number, name] : GetEnumNames(T())) {
        auto kind = RewardKind::Of(static_cast<T>(number));
        std::string picture = kind.picture;
        if (kind.cell == RewardCell::Badge)
            picture += "1";
        EXPECT_TRUE(picture.empty() || SpriteAtlas::Find(picture)) << picture;
        EXPECT_TRUE(!*kind.name || Words::Has(kind.name)) << kind.name;
    }
}

TEST(ShopUtil, SeparatesThousandsWithSpaces) {
    for (auto& [amount, text] : {std::pair{999, "999"}, {1000, "1 000"}, {100000, "100 000"}, {1234567, "1 234 567"}, {-2500, "-2 500"}})
        EXPECT_EQ(ShopUtil::GetCoinAmountLabel(amount), text);
}
