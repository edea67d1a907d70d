#include "View/Shop/ShopBattlePassRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Model/User/UserModel.h"
#include "Utility/Log.h"
#include "View/BattlePass/BuyBattlePassPopup.h"
#include "View/Common/ShopUtil.h"
#include "View/Level/LevelViewController.h"

COMPONENT(ShopBattlePassRenderer, ShopProductRenderer, userProfile, priceLabel, extraCardsLabel, extraCards, OnClick)

// Shows the Season Pass (BattlePass) with its price. In a level, it also brings extra cards for this level.
void ShopBattlePassRenderer::Initialize(Ref<LevelViewController> levelViewController) {
    _extraCardAmount = levelViewController ? levelViewController->SolitaireEngine().StockController.PaidCardAddition() : 0;
    extraCards->SetActive(_extraCardAmount > 0);
    extraCardsLabel->SetText(Compose('+', _extraCardAmount));
    priceLabel->SetText(ShopUtil::GetPriceLabel(BattlePassModel::Instance().Settings()->productId));

    // Show the player's own picture in the frame that comes with the pass.
    userProfile->SetProfile(/*isMe=*/true, UserModel::Instance().Me.imgId);
    userProfile->SetFrame(User::BattlePassFrame);
    userProfile->EnabledClicks = false;
}

void ShopBattlePassRenderer::OnClick() { BuyBattlePassPopup::Show(_extraCardAmount); }
