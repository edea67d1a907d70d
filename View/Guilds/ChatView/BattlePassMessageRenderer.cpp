#include "View/Guilds/ChatView/BattlePassMessageRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/User/UserModel.h"
#include "Settings/GuildSettings.h"
#include "Utility/Log.h"

COMPONENT(BattlePassMessageRenderer, BaseGuildChatElementRenderer, usernameViewController, giftCoinPrice, claimButton, passPreview, OnClick)

bool BattlePassMessageRenderer::CanClaim() const {
    auto& gift = Message()->battlePassMessage;
    return gift && !Message()->IsMine() && gift->CanClaim(UserModel::Instance().UserId());
}

// A member has bought the Season Pass, which brings coins for the other members. Shows them a button that collects the coins, until they
// have done so.
void BattlePassMessageRenderer::OnDataChanged() {
    usernameViewController->SetUser(Message()->userMsg.GetProperUserInfo());
    giftCoinPrice->SetText(Compose('+', GuildSettings::Instance().battlePassGiftCoins));
    claimButton->Object().SetActive(CanClaim());
    passPreview->SetActive(!CanClaim());
}

void BattlePassMessageRenderer::OnClick() {
    if (!CanClaim())
        return;

    GuildsModel::Instance().ClaimBattlePassGift(Message());
    OnDataChanged();
}
