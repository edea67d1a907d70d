#pragma once

#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// Somebody would like to join. Only those who lead see this.
class PendingJoinRequestRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> usernameLabel;
    Ref<UserProfileComponent> userProfileComponent;

private:
    void OnDataChanged() override;
    void OnYesClicked() { Answer(true); }
    void OnNoClicked() { Answer(false); }
    void Answer(bool isAccepted);
};

// Who was let in, and by whom.
class AnswerJoinRequestRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> messageParams;

private:
    void OnDataChanged() override;
};

// Who has a new role.
class PromotionBroadcastMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> messageParams;

private:
    void OnDataChanged() override;
};
