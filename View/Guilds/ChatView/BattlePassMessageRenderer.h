#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// Somebody has bought the season pass: coins for the whole team.
class BattlePassMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<UsernameViewController> usernameViewController;
    Ref<Label> giftCoinPrice;
    Ref<ButtonAl> claimButton;
    Ref<SceneObject> passPreview;  // in place of the button

private:
    void OnDataChanged() override;
    void OnClick();
    bool CanClaim() const;
};
