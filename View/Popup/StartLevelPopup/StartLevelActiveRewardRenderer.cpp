#include "View/Popup/StartLevelPopup/StartLevelActiveRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Tooltips/TooltipMessagePopup.h"

COMPONENT(StartLevelActiveRewardRenderer, Component, lblTime, OnClick)
COMPONENT(BoosterActiveRewardRenderer, StartLevelActiveRewardRenderer, booster)
COMPONENT(UndoActiveRewardRenderer, StartLevelActiveRewardRenderer)
COMPONENT(WildcardActiveRewardRenderer, StartLevelActiveRewardRenderer)
COMPONENT(StartExtraCardActiveRewardRenderer, StartLevelActiveRewardRenderer)

bool StartLevelActiveRewardRenderer::IsActive() const { return GetEndTimestamp() >= GameTime::UtcNowTimestamp(); }

void StartLevelActiveRewardRenderer::UpdateTime() {
    Object().SetActive(IsActive());
    if (IsActive())
        lblTime->SetText(TimeUtil::GetRemainingTimeFormattedString(GetEndTimestamp()));
}

void StartLevelActiveRewardRenderer::OnClick() {
    TooltipMessagePopup::Show(Object(), TooltipPosition::Top, Words::Translate(Explanation()));
}

int64_t BoosterActiveRewardRenderer::GetEndTimestamp() const {
    auto* item = WalletModel::Instance().Booster(booster);
    return item ? item->UnlimitedTimestamp : 0;
}
int64_t UndoActiveRewardRenderer::GetEndTimestamp() const { return WalletModel::Instance().Wallet().UndoWallet.UnlimitedUndoTimestamp; }
int64_t WildcardActiveRewardRenderer::GetEndTimestamp() const { return WalletModel::Instance().Wallet().WildcardWallet.UnlimitedTimestamp; }
int64_t StartExtraCardActiveRewardRenderer::GetEndTimestamp() const {
    auto* bonus = BonusRewardsModel::Instance().GetActiveBonus(RewardType::StartLevelExtraCard);
    return bonus ? bonus->EndTimestamp : 0;
}
