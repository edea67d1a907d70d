#include "View/DailyBonus/DailyBonusPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Daily/DailyBonusModel.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Common/SolitaireUIExtensions.h"
#include "View/DailyBonus/DailyBonusDayRenderer.h"
#include "View/DailyBonus/DailyBonusMilestoneRenderer.h"
#include "View/Debug/DebugCommand.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(DailyBonusPopup, Popup, dayRenderers, slider, milestonesHolder, flyingInputParticle, dailyMilestoneMould, flyParticle,
          milestoneFlow, btnClaim, btnClaimHolder, btnClose, timerHolder, lblTime, OnBtnClaimClicked)

Ref<DailyBonusPopup> DailyBonusPopup::Show() {
    auto popup = FromTemplate<DailyBonusPopup>("UI/HomeScreen/DailyBonus/DailyBonusPopup");
    popup->Initialize();
    return popup;
}

// Shows the gifts of this week, and a bar for the days that the player has collected so far. Some days on this bar, the milestones, bring
// another gift.
void DailyBonusPopup::Initialize() {
    auto& model = DailyBonusModel::Instance();
    if (auto* week = model.CurrentConfig()) {
        size_t dayCount = std::min(week->Days.size(), dayRenderers.size());
        for (size_t i = 0; i < dayCount; ++i)
            dayRenderers[i]->SetData(week->Days[i], model.CurrentDay());
    }
    AudioManager::Instance().PlaySfx("daily_bonus_start");

    slider->SetValue(model.GetMilestoneProgress());
    for (auto& settings : DailyBonusSettings::Instance().milestones) {
        auto milestone = SceneObject::FromTemplate(dailyMilestoneMould, milestonesHolder)->Get<DailyBonusMilestoneRenderer>();
        milestone->SetData(settings, model.CurrentMilestoneValue());
        _dailyBonusMilestoneRenderers.push_back(milestone);

        float distanceFromMiddle = DailyBonusModel::GetMilestoneProgress(settings.Points) - 0.5f;  // as a part of the bar's width
        milestone->Object().SetLocalPosition({distanceFromMiddle * milestonesHolder->Size().x, 0});
    }

    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &DailyBonusPopup::ShowTime);
}

// Shows how long it takes until the player can collect the next day's gifts.
void DailyBonusPopup::ShowTime() {
    auto remainingTime = TimeUtil::GetRemainingTime(DailyBonusModel::Instance().NextClaimTimestamp());
    remainingTime = std::max(remainingTime, TimeSpan());
    lblTime->SetText(TimeUtil::GetRemainingTimeFormattedString(remainingTime));
}

void DailyBonusPopup::OnBtnClaimClicked() {
    btnClaim->interactable = false;
    SolitaireUIExtensions::SetMainButtonState(*btnClaim, false);
    StartRoutine(ClaimAndShowControls());
}

// Lets the player close the popup afterwards, even if an animation fails.
Routine DailyBonusPopup::ClaimAndShowControls() {
    co_await Guard("collecting the daily gift", ClaimFlow());
    ShowRemainingControls();
}

// Gives the player today's gifts. A spark flies from them to the progress bar, which grows by a day. If it reaches a milestone there, its
// gift opens, too.
Routine DailyBonusPopup::ClaimFlow() {
    auto& model = DailyBonusModel::Instance();
    // Read the days before Claim(), which starts the week again after the seventh day, and the bar after the thirtieth.
    int day = model.CurrentDay();
    int claimedDays = model.CurrentMilestoneValue() + 1;  // including today
    auto milestoneRewards = model.Claim().MilestoneRewards;

    auto dayRenderer = dayRenderers.at(static_cast<size_t>(day - 1));
    co_await dayRenderer->ClaimFlow();
    co_await FlySpark(dayRenderer->rewardHolder);
    co_await TweenExtensions::DoSlide(slider, DailyBonusModel::GetMilestoneProgress(claimedDays), 0.4f);

    for (auto& milestone : std::vector(_dailyBonusMilestoneRenderers)) {
        if (milestone->Settings().Points == claimedDays) {
            co_await Guard("the gift of a milestone", OpenMilestone(milestone, milestoneRewards));
            milestone->MoveGiftBack();
            milestoneFlow->Object().SetActive(false);  // ends the dimming
        }
        milestone->ShowDays(claimedDays);
    }

    co_await UntilDestroyed(PopupManager::Instance().GetPopup<RewardsPopup>());  // the contents of a milestone's gift
}

Routine DailyBonusPopup::FlySpark(Ref<SceneObject> from) {
    auto spark = SceneObject::FromTemplate(flyParticle, Object());
    spark->SetPosition(from->Position());
    co_await Tween::Jump(spark, flyingInputParticle->Position(), 60, 1, 0.6f);
    spark->Destroy();
}

// Dims everything else, opens the gift of a milestone in the middle of the screen, and shows its contents in another popup.
Routine DailyBonusPopup::OpenMilestone(Ref<DailyBonusMilestoneRenderer> milestone, Rewards rewards) {
    auto& dimming = milestoneFlow;
    float finalAlpha = dimming->Alpha();
    dimming->SetAlpha(0);
    dimming->Object().SetActive(true);
    TweenExtensions::DOSafeFade(dimming, finalAlpha, 0.4f);

    co_await milestone->ClaimFlow(dimming->Object());
    RewardsPopup::Show(rewards, {}, {.term = "Daily Bonus/daily_bonus_milestone_reward_popup", .animate = false});
    co_await Seconds(0.5);  // until the popup covers everything
}

// After the gifts were collected, the button for it shrinks away. The close button and the time until the next gifts appear instead.
void DailyBonusPopup::ShowRemainingControls() {
    ShowTime();
    // Each of them grows a little, and then shrinks to its final size. The last numbers are seconds: for growing, for shrinking, and for
    // the delay before it.
    TweenExtensions::DoFullScale(btnClaimHolder, Vector3::All(1.1f), /*endScale=*/{}, 0.1f, 0.4f);

    for (auto& control : {timerHolder, btnClose}) {
        control->SetActive(true);
        control->SetLocalScale(0);
    }
    TweenExtensions::DoFullScale(timerHolder, Vector3::All(1.03f), /*endScale=*/Vector3::All(1), 0.3f, 0.1f, 0.7f);
    TweenExtensions::DoFullScale(btnClose, Vector3::All(1.1f), /*endScale=*/Vector3::All(1), 0.2f, 0.1f);
}

// Opens the popup when the player comes home and hasn't collected today's gifts yet.
static Routine OpenDailyBonus(Ref<HomeScreenController> home, LevelOutcome) {
    auto canClaim = [] { return DailyBonusModel::Instance().CanClaim(); };
    auto open = [] {
        // Days may have been missed since the login, while the game was in the background.
        DailyBonusModel::Instance().ResetConfigIfNeeded();
        DailyBonusPopup::Show();
    };
    co_await home->OpenWhenPlayerIsFree(canClaim, open);
}
HOME_STEP(Offers, OpenDailyBonus)

DEBUG_COMMAND("Show Daily Bonus", [] { DailyBonusPopup::Show(); })
