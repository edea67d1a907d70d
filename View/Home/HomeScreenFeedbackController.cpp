#include "View/Home/HomeScreenFeedbackController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Opinion/FeedbackModel.h"
#include "Services/Browser/Browser.h"
#include "View/Home/HomeButton.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(HomeScreenFeedbackController, Component, saleImage, OnClick)
HOME_BUTTON(Feedback, Right, 9)

void HomeScreenFeedbackController::OnCreated() {
    FeedbackModel::Instance().OnOpenEvent.Subscribe(*this, &HomeScreenFeedbackController::Initialize);
    Initialize();
}

void HomeScreenFeedbackController::Initialize() { Object().SetActive(FeedbackModel::Instance().IsActive()); }

void HomeScreenFeedbackController::OnStarted() {
    auto wiggle = Tween::Sequence().On(*saleImage);
    auto turn = [&](float angle, float duration) {
        wiggle.Append(Tween::LocalRotate(saleImage, {0, 0, angle}, duration, RotateMode::AddLocal));
    };
    wiggle.AppendInterval(5);
    turn(5, 0.8f);
    wiggle.AppendInterval(0.8f);
    turn(-10, 1.6f);
    wiggle.AppendInterval(0.8f);
    turn(5, 0.8f);
    wiggle.Loop(-1);
}

void HomeScreenFeedbackController::OnClick() {
    auto& feedback = FeedbackModel::Instance();
    auto address = feedback.Url();
    auto rewards = feedback.OnOpen();  // after that the button is gone
    Browser::Open(address);
    if (!rewards.empty())
        RewardsPopup::Show(rewards, MainScreenController::Instance->homeScreen->header, {.term = "FeedbackSettings/rewards_title"});
}
