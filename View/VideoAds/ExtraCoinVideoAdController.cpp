#include "View/VideoAds/ExtraCoinVideoAdController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Utility/Log.h"

COMPONENT(ExtraCoinVideoAdController, Component, cardMasteryExtra, cardMasteryImage, showMultiplierValue)

bool ExtraCoinVideoAdController::CanShow(double multiplier, int32_t points) {
    bool hasPoints = multiplier > 0 && points > 0 && points * multiplier >= 1;
    return hasPoints && CardsMasteryModel::Instance().IsActive() &&
           !BonusRewardsModel::Instance().IsActive(RewardType::CardTreasuryMultiplier);
}

void ExtraCoinVideoAdController::Initialize(double multiplier, int32_t points, VideoAdsPlacement placement) {
    bool isOffered = VideoAdsModel::Instance().IsExtraCoinsVideoAdEnabled(placement) && CanShow(multiplier, points);
    Object().SetActive(isOffered);
    CardMasteryPoints = isOffered ? static_cast<int32_t>(points * multiplier) : 0;
    cardMasteryImage->SetSprite(GetCardMasteryTargetCard(CardsMasteryModel::Instance().TargetColor()));
    cardMasteryExtra->SetText(showMultiplierValue ? Compose("x", multiplier + 1) : Compose(CardMasteryPoints));
}

void ExtraCoinVideoAdController::AddMasteryPoints() const { CardsMasteryModel::Instance().AddPoints(CardMasteryPoints); }
