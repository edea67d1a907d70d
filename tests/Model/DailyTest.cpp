#include "Features/Daily/DailyBonusModel.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Features/Opinion/FeedbackModel.h"
#include "Features/Opinion/RateMyAppModel.h"
#include "Features/WelcomeBack/WelcomeBackUtil.h"
#include "Model/Player.h"
#include "OwnSettings.h"
#include "Services/Store/TestStore.h"
#include "Settings/Economy/DailyBonusSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"

#include <ctime>

namespace {
struct StoreWithReviews final : IStore {
    void SetUp() override {}
    void Buy(const StoreProduct&) override {}
    std::vector<StoreTransaction> FindUnfinished() override { return {}; }
    void Finish(const StoreTransaction&) override {}
    bool AskForReview() override { return ++asked > 0; }
    static inline int asked = 0;
};

// A player two hours east of Greenwich.
class DailyGifts : public Player {
protected:
    DailyGifts() {
        setenv("TZ", "XXX-2", 1);
        tzset();
        ReachLevel(40);
        LogIn();
    }
    ~DailyGifts() {
        unsetenv("TZ");
        tzset();
    }
    static constexpr int64_t Midnight = Noon - 14 * Hour;  // in the player's time zone

    DailyBonusModel& bonus = DailyBonusModel::Instance();
    DailyCoinsModel& coins = DailyCoinsModel::Instance();
};
using WelcomeBackGift = DailyGifts;
using FeedbackForm = DailyGifts;
using AppRating = DailyGifts;
}  // namespace

TEST_F(DailyGifts, NextBonusComesAtThreeInMorning) {
    At(Midnight + 23 * Hour);
    ASSERT_TRUE(bonus.CanClaim());
    bonus.Claim();
    struct Case {
        double hour;
        bool canClaim;
    };
    for (auto [hour, canClaim] : {Case{23.5, false}, {26.5, false}, {27, true}}) {
        At(Midnight + static_cast<int64_t>(hour * Hour));
        EXPECT_EQ(bonus.CanClaim(), canClaim) << hour;
    }
    EXPECT_EQ(bonus.GetNextClaimTimestamp(DailyBonusModel::StartHour), Midnight + 27 * Hour);
    GameTime::SetServerTimeInitialized(false);
    EXPECT_FALSE(bonus.CanClaim());  // the date is unknown
}

TEST_F(DailyGifts, NextBonusTimeUsesPlayersTimeZone) {
    for (int east : {-8, 0, 11})
        for (int hour : {8, 21}) {
            setenv("TZ", Compose("XXX", -east).c_str(), 1);
            tzset();
            int64_t midnight = Noon - 12 * Hour - east * Hour;
            At(midnight + hour * Hour);
            bonus.Claim();
            EXPECT_EQ(bonus.GetNextClaimTimestamp(DailyBonusModel::StartHour), midnight + 27 * Hour) << east << ", at " << hour;
        }
}

TEST_F(DailyGifts, MissedDayStartsNextWeek) {
    for (int day = 0; day < 3; ++day) {
        At(Noon + day * Day);
        LogIn();
        bonus.Claim();
    }
    EXPECT_EQ(bonus.CurrentDay(), 4);
    EXPECT_EQ(bonus.CurrentConfig()->ConfigOrder, 1);
    At(Noon + 4 * Day);
    LogIn();
    EXPECT_EQ(bonus.CurrentDay(), 1);
    EXPECT_EQ(bonus.CurrentConfig()->ConfigOrder, 2);
}

// In Greenwich a whole day without a claim has passed, but not where the player lives.
TEST_F(DailyGifts, ClaimOnNextEveningContinuesWeekInAnyTimeZone) {
    for (int east : {-8, 0, 11}) {
        setenv("TZ", Compose("XXX", -east).c_str(), 1);
        tzset();
        int64_t midnight = Noon - 12 * Hour - east * Hour;
        Data().Get<DailyBonus>() = {.CurrentDay = 4, .LastClaimTimestamp = midnight + 8 * Hour, .ConfigOrder = 1};
        At(midnight + Day + 20 * Hour);
        LogIn();
        EXPECT_TRUE(bonus.CanClaim());
        EXPECT_EQ(bonus.CurrentDay(), 4) << east;
        At(midnight + 2 * Day + 20 * Hour);
        LogIn();
        EXPECT_EQ(bonus.CurrentDay(), 1) << east;
    }
}

// The server couldn't be reached for a moment, and the device's clock shows another year.
TEST_F(DailyGifts, NoGiftIsLostWhenDeviceClockWasAhead) {
    login.dailyCoins.enabledPlatforms = {"Desktop"};
    Data().Get<DailyBonus>() = {.CurrentDay = 4, .LastClaimTimestamp = Noon - Day, .ConfigOrder = 1};
    At(Noon + 365 * Day);
    GameTime::SetServerTimeInitialized(false);
    LogIn();
    At(Noon + 365 * Day);
    for (int i = 0; i < 3; ++i)
        coins.Claim();
    VideoAdPlacementWallet watched{.LastUsedTimestamp = GameTime::UtcNowTimestamp()};
    VideoAdPlacementSettings limit{.numberTries = 1, .playDelayMin = 120};
    EXPECT_FALSE(coins.CanClaim() || WalletModel::CanWatch(watched, limit));
    At(Noon);
    LogIn();
    EXPECT_EQ(bonus.CurrentDay(), 4);
    EXPECT_TRUE(bonus.CanClaim() && coins.CanClaim() && WalletModel::CanWatch(watched, limit));
}

TEST_F(DailyGifts, ContinueOnSameDayWhenSettingsLackSavedWeek) {
    Data().Get<DailyBonus>() = {.CurrentDay = 4, .LastClaimTimestamp = Noon - Day, .ConfigOrder = 99};
    LogIn();
    EXPECT_EQ(bonus.CurrentDay(), 4);
    EXPECT_FALSE(bonus.Claim().DayRewards.empty());
}

TEST_F(DailyGifts, WeeksAndMilestonesBeginAgainAfterTheLast) {
    OwnSettings<DailyBonusSettings> settings;
    settings->configs.resize(3);
    settings->milestones = {{.Points = 4, .Rewards = {Reward::FromCoins(1)}}, {.Points = 9, .Rewards = {Reward::FromCoins(2)}}};
    std::vector<int> daysWithMilestone;
    for (int day = 1; day <= 21; ++day) {
        At(Noon + day * Day);
        LogIn();
        ASSERT_TRUE(bonus.CanClaim()) << day;
        EXPECT_EQ(bonus.CurrentDay(), (day - 1) % 7 + 1);
        EXPECT_EQ(bonus.CurrentConfig()->ConfigOrder, settings->configs[static_cast<size_t>(day - 1) / 7].ConfigOrder);
        auto claim = bonus.Claim();
        EXPECT_FALSE(claim.DayRewards.empty());
        if (!claim.MilestoneRewards.empty())
            daysWithMilestone.push_back(day);
    }
    EXPECT_EQ(daysWithMilestone, (std::vector{4, 9, 13, 18}));
    EXPECT_EQ(bonus.CurrentConfig()->ConfigOrder, settings->configs.front().ConfigOrder);
    EXPECT_EQ(bonus.CurrentMilestoneValue(), 3);
}

TEST(DailyBonusSettings, LaterMilestonesAreWorthMore) {
    int64_t earlierWorth = 0;
    for (auto& milestone : DailyBonusSettings::Instance().milestones) {
        int64_t worth = 0;
        for (auto& reward : milestone.Rewards)
            worth += EconomySettings::Instance().GetValueInCost(reward);
        EXPECT_GT(worth, earlierWorth) << "DailyBonusSettings.json: the gifts of the milestone with " << milestone.Points
                                       << " Points must be worth more than those before, by the prices in EconomySettings.json";
        earlierWorth = worth;
    }
}

TEST_F(DailyGifts, CoinsComeOnceFreeAndTwiceForVideosEachDay) {
    login.dailyCoins.enabledPlatforms = {"Desktop"};
    LogIn();
    auto before = wallet.Coins();
    for (bool isForVideo : {false, true, true}) {
        ASSERT_TRUE(coins.IsEnabled() && coins.CanClaim());
        EXPECT_EQ(coins.ShouldWatchAd(), isForVideo);
        coins.Claim();
    }
    EXPECT_EQ(wallet.Coins() - before, 300);
    EXPECT_FALSE(coins.CanClaim());
    At(Noon + Day + Minute);
    EXPECT_TRUE(coins.CanClaim());
}

TEST_F(WelcomeBackGift, DependsOnDaysAwayAndInventoryValue) {
    EconomySettings settings;
    auto tier = [](int days, float most, int coins) { return WelcomeBackRewardSettings{days, {Reward::FromCoins(coins)}, most}; };
    settings.welcomeBackRewardSettingsList = {tier(3, 5, 1), tier(7, 5, 2), tier(7, 20, 3)};
    settings.bigInventoryValue = tier(3, 0, 4);
    struct Case {
        int days;
        double dollars;
        int coins;
    };
    for (auto [days, dollars, coins] : {Case{2, 4, 0}, {3, 4, 1}, {10, 4, 3}, {10, 10, 3}, {3, 10, 4}, {10, 50, 4}}) {
        auto* gifts = settings.GetWelcomeBackRewards(days, dollars);
        EXPECT_EQ(gifts ? gifts->front().Amount : 0, coins) << days << " days, " << dollars;
    }
    for (int64_t hours : {0, 23, 24 * 4}) {
        login.lastLoginTimestamp = hours == 0 ? 0 : Noon - hours * Hour;
        LogIn();
        EXPECT_EQ(WelcomeBackUtil::HasWelcomeBackReward(), hours > 24) << hours;
    }

    OwnSettings<EconomySettings> economy;
    economy->welcomeBackRewardSettingsList = {{3, {Reward::FromCoins(70)}, 1000}};
    auto coinsBefore = wallet.Coins();
    WelcomeBackUtil::ClaimGifts();
    EXPECT_EQ(wallet.Coins() - coinsBefore, 70);
}

// ---- Feedback

TEST_F(FeedbackForm, IsOfferedOnce) {
    login.feedbackSettings = FeedbackSettingsMsg{7, "https://example.org/?id=", 10, true, 0, {Reward::FromCoins(50)}};
    LogIn();
    auto& feedback = FeedbackModel::Instance();
    EXPECT_TRUE(feedback.IsActive());
    EXPECT_EQ(feedback.OnOpen().size(), 1u);
    EXPECT_FALSE(feedback.IsActive());
    login.feedbackSettings->id = 8;
    LogIn();
    EXPECT_TRUE(feedback.IsActive());
}

TEST_F(AppRating, IsRequestedAfterTwoWinsAndAgainWeeksLater) {
    auto& rating = RateMyAppModel::Instance();
    EXPECT_FALSE(rating.ShouldShow());
    Play(true);
    Play(true);
    EXPECT_TRUE(rating.ShouldShow());
    IStore::Use(std::make_unique<StoreWithReviews>());
    struct Case {
        bool isRated;
        int day;
        bool isAsked;
    };
    for (auto [isRated, day, isAsked] : {Case{false, 13, false}, {false, 15, true}, {true, 89, false}, {true, 91, true}}) {
        At(Noon);
        isRated ? rating.OnConfirmRate() : rating.OnLaterRate();
        At(Noon + day * Day);
        EXPECT_EQ(rating.ShouldShow(), isAsked) << isRated << " " << day;
    }
    EXPECT_EQ(StoreWithReviews::asked, 2) << "the store must be asked once for each rating";
    IStore::Use(std::make_unique<TestStore>());
}
