#include "View/Guilds/ChatView/GuildNewsRenderers.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Utility/Log.h"

COMPONENT(PendingJoinRequestRenderer, BaseGuildChatElementRenderer, usernameLabel, userProfileComponent, OnYesClicked, OnNoClicked)
COMPONENT(AnswerJoinRequestRenderer, BaseGuildChatElementRenderer, messageParams)
COMPONENT(PromotionBroadcastMessageRenderer, BaseGuildChatElementRenderer, messageParams)

void PendingJoinRequestRenderer::OnDataChanged() {
    usernameLabel->SetText(Message()->userMsg.username);
    userProfileComponent->SetUser(Message()->userMsg);
}

void PendingJoinRequestRenderer::Answer(bool isAccepted) { GuildsModel::Instance().SendPendingRequestAnswer(Message(), isAccepted); }

void AnswerJoinRequestRenderer::OnDataChanged() {
    if (!Message()->answerPendingRequest)
        return;
    messageParams->SetParameter("user", Message()->answerPendingRequest->requesterUser.username);
    messageParams->SetParameter("leader", Message()->userMsg.username);
}

void PromotionBroadcastMessageRenderer::OnDataChanged() {
    if (!Message()->promoteBroadcastGuildMessage)
        return;
    int32_t role = Message()->promoteBroadcastGuildMessage->newMemberType;
    messageParams->SetParameter("user", Message()->userMsg.username);
    messageParams->SetParameter("memberType", Words::Translate(Compose("Guilds/guild_member_type_", role)));
}
