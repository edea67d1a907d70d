#include "View/Home/HomeScreenFeedbackController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Opinion/FeedbackModel.h"
#include "Services/Browser/Browser.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(HomeScreenFeedbackController, Component, OnClick)

void HomeScreenFeedbackController::OnCreated() {
    FeedbackModel::Instance().OnOpenEvent.Subscribe(*this, &HomeScreenFeedbackController::Initialize);
    Initialize();
}

void HomeScreenFeedbackController::Initialize() { Object().SetActive(FeedbackModel::Instance().IsActive()); }

// Opens the questionnaire in the browser. The player gets a reward for that, if there is one.
void HomeScreenFeedbackController::OnClick() {
    auto& feedback = FeedbackModel::Instance();
    auto address = feedback.Url();
    auto rewards = feedback.OnOpen();  // also hides the button
    Browser::Open(address);
    if (!rewards.empty())
        RewardsPopup::Show(rewards, MainScreenController::Instance->homeScreen->header,
                           {.term = "FeedbackSettings/rewards_title", .animate = false});
}
