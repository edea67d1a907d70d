#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// A message in the chat: a member has bought the Season Pass, which brings coins for the other members.
class BattlePassMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<UsernameViewController> usernameViewController;
    Ref<Label> giftCoinPrice;
    Ref<ButtonAl> claimButton;
    Ref<SceneObject> passPreview;  // shown in place of the button

private:
    void OnDataChanged() override;
    void OnClick();
    bool CanClaim() const;
};
