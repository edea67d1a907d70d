#include "View/CardsMastery/CardsMasteryQuitOffer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Records/Rewards/RewardSource.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"
#include "View/VideoAds/ExtraCoinVideoAdController.h"
#include "View/VideoAds/VideoOffer.h"

COMPONENT(CardsMasteryQuitOffer, QuitLevelOffer, OnClick)

// A player who gives up a level loses the points that it has brought for the event Favorite Color. Prepares an offer to keep some of them
// for watching a video. Returns false if there is nothing to offer.
bool CardsMasteryQuitOffer::Show(LevelViewController& level) {
    auto video = Object().Get<ExtraCoinVideoAdController>();
    double multiplier = VideoAdsModel::Instance().VideoAdsDynSettings.cardMasterySaveMultiplier;
    int32_t points = level.SolitaireEngine().Rule<CardsMasteryLevelController>().TotalClaimedPoints;
    video->Initialize(multiplier, points, VideoAdsPlacement::CardMasterySave);

    bool isOffered = Object().IsActiveSelf();  // set by Initialize()
    Object().SetActive(false);  // QuitLevelPopup shows it later, together with what the player would lose
    return isOffered;
}

void CardsMasteryQuitOffer::OnClick() { Object().FindInAncestors<QuitLevelPopup>()->RunOffer(SavePoints()); }

// Shows the video, adds the points, and gives up the level. If the points are enough for the next gift, the player goes home to get it.
Routine CardsMasteryQuitOffer::SavePoints() {
    bool hasEarnedReward = co_await VideoOffer::EarnReward(VideoAdsPlacement::CardMasterySave, RewardSource::ExtraLevelCoinsSave);
    if (!hasEarnedReward)
        co_return;

    // The level may have ended during the video, for example with a win. Then there is nothing to save, and GiveUp() only closes the popup.
    auto popup = Object().FindInAncestors<QuitLevelPopup>();
    if (popup->CanGiveUp())
        Object().Get<ExtraCoinVideoAdController>()->AddMasteryPoints();

    auto& mastery = CardsMasteryModel::Instance();
    bool hasReachedGift = mastery.IsActive() && mastery.GetCurrentPoints() >= mastery.GetNextMilestonePoints();
    popup->GiveUp(hasReachedGift);
}
