/*
 * Fills the chat rows that tell news about members: a request to join, the answer to it, and a new
 * role. Each row takes its texts from the shared record behind Message(); only the join request
 * also sends something back, through GuildsModel.
 */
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

// Both buttons end here, Yes with true and No with false. The row doesn't change its own look; it
// only passes the record on.
void PendingJoinRequestRenderer::Answer(bool isAccepted) { GuildsModel::Instance().SendPendingRequestAnswer(Message(), isAccepted); }

// The message's sender is the member who answered; the player who wanted to join is stored inside
// the answer.
void AnswerJoinRequestRenderer::OnDataChanged() {
    auto& answer = Message()->answerPendingRequest;
    if (!answer)
        return;
    messageParams->SetParameter("user", answer->requesterUser.username);
    messageParams->SetParameter("leader", Message()->userMsg.username);
}

// Tells the team that a member has a new role, for example as a co-leader.
void PromotionBroadcastMessageRenderer::OnDataChanged() {
    auto& promotion = Message()->promoteBroadcastGuildMessage;
    if (!promotion)
        return;
    // The number becomes the end of the term, so a role with the value 2 is looked up as
    // "Guilds/guild_member_type_2".
    int32_t role = promotion->newMemberType;
    messageParams->SetParameter("user", Message()->userMsg.username);
    messageParams->SetParameter("memberType", Words::Translate(Compose("Guilds/guild_member_type_", role)));
}
