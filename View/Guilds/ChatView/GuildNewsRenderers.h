#pragma once

#include "View/Guilds/ChatView/GuildMessageRenderer.h"

// A message in the chat: a player wants to join the team. Only the leader and co-leaders see it.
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

// A message in the chat: a player was accepted, and by whom.
class AnswerJoinRequestRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> messageParams;

private:
    void OnDataChanged() override;
};

// A message in the chat: a member has a new role.
class PromotionBroadcastMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> messageParams;

private:
    void OnDataChanged() override;
};
