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

bool CardsMasteryQuitOffer::Show(LevelViewController& level) {
    auto video = Object().Get<ExtraCoinVideoAdController>();
    video->Initialize(VideoAdsModel::Instance().VideoAdsDynSettings.cardMasterySaveMultiplier,
                      level.SolitaireEngine().Rule<CardsMasteryLevelController>().TotalClaimedPoints, VideoAdsPlacement::CardMasterySave);
    bool isOffered = Object().IsActiveSelf();
    Object().SetActive(false);
    return isOffered;
}

void CardsMasteryQuitOffer::OnClick() { Object().FindInAncestors<QuitLevelPopup>()->Decide(SavePoints()); }

// If the points reach the next gift, the player goes home to get it.
Routine CardsMasteryQuitOffer::SavePoints() {
    if (!co_await VideoOffer::Take(VideoAdsPlacement::CardMasterySave, RewardSource::ExtraLevelCoinsSave))
        co_return;
    auto& mastery = CardsMasteryModel::Instance();
    auto popup = Object().FindInAncestors<QuitLevelPopup>();
    if (popup->CanGiveUp())
        Object().Get<ExtraCoinVideoAdController>()->GivePoints();
    popup->GiveUp(mastery.IsActive() && mastery.GetCurrentPoints() >= mastery.GetNextMilestonePoints());
}
