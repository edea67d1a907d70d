/*
 * Plays five events up to the step that credits a gift, closes the event's popup right then and
 * checks that the gift still appears, in exactly one RewardsPopup. Each row of the table gives one
 * event as plain functions: open brings the model close to a gift and shows the popup, play makes
 * one step, and credited reads a number that changes once the gift is booked. The test runs all
 * rows through one loop, and its only knowledge of a single event is the check on claimed houses.
 */
#include "Customer.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "Features/RewardRoad/RewardRoadModel.h"
#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "View/CardGames/BlackJackEventPopup.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/HappyMeal/HappyMealDeck.h"
#include "View/HappyMeal/HappyMealPopup.h"
#include "View/RewardRoad/RewardRoadPopup.h"
#include "View/ZoveduzAdivev/ZoveduzAdivevPopup.h"

namespace {
// An event whose popup shows a gift only after it was credited. The test plays it until then, and closes the popup before the gift appears.
struct Case {
    const char* event;
    // These are plain function pointers, so the lambdas in the table can capture nothing and reach
    // the models through their Instance().
    Ref<Popup> (*open)();
    void (*play)(Customer& player, Popup& popup);  // plays one step; several may be needed
    // Only a change of this number matters, not its value: it is an index in some rows and a count
    // of claimed stages in another.
    int (*credited)();
};

void TapOn(Customer& player, Popup& popup, const char* name) { player.Tap(*popup.Object().FindDescendant(name)); }

const Case Cases[] = {
    {"rewardRoad",
     [] {
         RewardRoadModel::Instance().State()->currentMilestoneIndex = 11;  // the last one, with the biggest gift
         return Ref<Popup>(RewardRoadPopup::Show());
     },
     [](auto& player, auto& popup) { player.Tap(*static_cast<RewardRoadPopup&>(popup).positions[0]); },
     [] { return RewardRoadModel::Instance().State()->currentMilestoneIndex; }},
    {"luckyGuess",
     [] {
         auto& game = LuckyGuessEventModel::Instance();
         // One point short, so any gain crosses the milestone: with the next one at 50, the player
         // starts with 49.
         game.State()->MilestonePoints = game.GetNextMilestonePoints() - 1;
         return Ref<Popup>(LuckyGuessEventPopup::Show());
     },
     [](auto& player, auto& popup) {
         // A top card of rank 6 leads to Higher, one of rank 7 to Lower. A guess that credits
         // nothing is simply followed by another from the test's loop.
         TapOn(player, popup, LuckyGuessEventModel::Instance().State()->TopCard.Rank < 7 ? "Higher" : "Lower");
     },
     [] { return LuckyGuessEventModel::Instance().GetCurrentRewardIndex(); }},
    {"blackJack",
     [] {
         auto& game = BlackJackModel::Instance();
         game.State()->MilestonePoints = game.GetNextMilestonePoints() - 1;
         return Ref<Popup>(BlackJackEventPopup::Show());
     },
     [](auto& player, auto& popup) { TapOn(player, popup, BlackJackModel::Instance().State()->Table.size() < 2 ? "Deal" : "CashOut"); },
     [] { return BlackJackModel::Instance().GetCurrentRewardIndex(); }},
    {"happyMeal", [] { return Ref<Popup>(HappyMealPopup::Show()); },
     [](auto& player, auto& popup) {
         // The draw can pass over every jar; the step then taps nothing and the test calls it
         // again. The return after a tap keeps it to one jar a step.
         for (auto& jar : popup.Object().template FindAllInSubtree<HappyMealDeckJarRenderer>())
             if (!jar->Jar.Used && player.random.Range(0, 2) == 0) {
                 player.Tap(jar->Object());
                 return;
             }
     },
     [] { return HappyMealModel::Instance().State()->StageIndex; }},
    {"zoveduzAdivev",
     [] {
         // The wins are booked before the popup is shown, so it opens with them already counted.
         for (int i = 0; i < 20; ++i)
             ZoveduzAdivevModel::Instance().State()->Win();
         ZoveduzAdivevModel::Instance().OnPopupShown();
         return Ref<Popup>(ZoveduzAdivevPopup::Show());
     },
     [](auto&, auto& popup) {
         // Raising the events directly, without taps, makes all the claims within one step, which
         // the test's limit of one claimed stage relies on.
         for (auto& goal : popup.Object().template FindAllInSubtree<ZoveduzAdivevGoalRenderer>())
             goal->OnClickEvent.Raise();  // all houses at once
     },
     [] { return static_cast<int>(ZoveduzAdivevModel::Instance().State()->stagesClaimed.size()); }},
};
}  // namespace

TEST(UnseenGifts, AppearOnceWhenEventPopupIsClosedEarly) {
    for (auto& [event, open, play, credited] : Cases) {
        SCOPED_TRACE(event);
        Customer player({event}, 60 * 24);
        for (auto currency : {RewardType::SkipIt, RewardType::LuckyGuessClover, RewardType::BlackJackCurrency, RewardType::RainbowJar})
            Reward{currency, 500, 0, {}}.Assign(RewardSource::Debug);
        player.WaitUntilIdle();
        auto popup = open();
        player.Wait(2);
        // Read after open, because open may set the number itself, as the first row does with 11.
        // Read earlier, that would pass for a credit.
        int before = credited();
        for (int moves = 0; moves < 300 && credited() == before; ++moves) {
            play(player, *popup);
            // Stops at the very step that credits, so the popup gets no further step in which to
            // show the gift. If play credits at once, no step runs at all.
            for (int i = 0; i < 80 && credited() == before; ++i)
                player.Step();
        }
        ASSERT_NE(credited(), before);
        if (auto& dreams = ZoveduzAdivevModel::Instance(); dreams.HasEvent())
            EXPECT_LE(dreams.State()->stagesClaimed.size(), 1u);  // the event gives the gift of only one house at a time
        popup->Close();
        player.Step();
        ASSERT_TRUE(PopupManager::Instance().GetPopup<RewardsPopup>());
        // A count of 0 would mean a lost gift, 2 a gift shown twice.
        auto opened = player.SeeWhatOpens();
        EXPECT_EQ(std::count(opened.begin(), opened.end(), "RewardsPopup"), 1);
        EXPECT_EQ(errors, "");
    }
}
