#include "View/Guilds/ChatView/GuildChatShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/User/UserModel.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"
#include "Records/Login/LoginMessages.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <utility>

COMPONENT(GuildChatShow, Component, chat)

namespace {

// Creates members whose names are hard to draw: long ones, foreign letters, and a tag that must not be read as one.
User CreateMember(int64_t number) {
    constexpr const char* Names[] = {"Tilda",   "Grandma Ilse", "たんぽぽ",   "Maximiliane-Fried",
                                     "Otto 77", "Bo",           "Wilhelmine", "<b>Екатерина</b>"};
    return {.id = number + 1,
            .username = Names[number],
            .battlePassEndTimestamp = number == 4 ? GameTime::UtcNowTimestamp() + 100 * Millis::Hour : 0,
            .imgId = number + 1,
            .frameId = static_cast<int32_t>(number) % 7 + 1,
            .badgeId = static_cast<int32_t>(number) % 4};
}

// Creates an example chat, with which developers check how each kind of message looks. Some texts are hard to draw: very long words,
// foreign letters, or signs that look like formatting.
std::vector<GuildsList::Message> CreateMessages() {
    std::vector<GuildsList::Message> chat;
    auto addMessage = [&](int64_t age, int64_t sender, GuildMessage message) {
        message.id = static_cast<int64_t>(chat.size()) + 1;
        message.createdTimestamp = GameTime::UtcNowTimestamp() - age;
        message.userMsg = CreateMember(sender);
        chat.push_back(std::make_shared<GuildMessage>(std::move(message)));
    };
    auto addText = [&](int64_t age, int64_t sender, const char* text) { addMessage(age, sender, {.chatMessage = ChatMessage{text}}); };

    addText(76 * Millis::Hour, 5, "<size=900>{1} <3 {[user]}");
    addText(49 * Millis::Hour, 7, "mmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmm");
    addText(48 * Millis::Hour, 2,
            "おやすみ前に一つだけ。糸がからまったときは、あわてないで、いちばんゆるいところから少しずつほどいてね。明日もみんなで遊ぼう！");
    addMessage(30 * Millis::Hour, 6, {.pendingJoinRequest = PendingJoinRequestProto()});
    addMessage(29 * Millis::Hour, 1,
               {.answerPendingRequest = AnswerPendingRequestProto{.accepted = true, .requesterUser = CreateMember(6)}});
    addMessage(28 * Millis::Hour, 3, {.promoteBroadcastGuildMessage = PromoteBroadcastMessage{GuildMemberType::CoLeader}});
    addMessage(27 * Millis::Hour, 4, {.battlePassMessage = BattlePassMessageProto{.availableUserIds = {UserModel::UserId()}}});
    addMessage(26 * Millis::Hour, 1, {.battlePassMessage = BattlePassMessageProto()});
    addText(200 * Millis::Minute, 2, "Good evening, everybody!");
    addText(41 * Millis::Minute, 3, "Level 128 hat mich drei Abende gekostet. Aber jetzt ist die Katze zufrieden.");
    addText(20 * Millis::Minute, 0, "Level 128? I'm still looking for the last card of 97. Whoever finds it gets tea and two biscuits.");
    addText(
        19 * Millis::Minute, 1,
        "Take the mailboxes first, dear, then the ribbon on the left, and keep the wildcard until only three cards are open. It took me a "
        "week, too.");
    // Members ask for help. Up to 5 members can help; the list has the ids of those who have already done so.
    addMessage(9 * Millis::Minute, 1, {.donationMessage = DonationMessage{5, {2, 3}}});
    addMessage(8 * Millis::Minute, 5, {.donationMessage = DonationMessage{5, {1, 2, 3, 4}}});
    addMessage(7 * Millis::Minute, 0, {.donationMessage = DonationMessage{5, {2, 3}}});
    addMessage(6 * Millis::Minute, 3, {.collectionDonationMessage = DonationMessage{5, {}}});
    addMessage(5 * Millis::Minute, 0, {.collectionDonationMessage = DonationMessage{5, {3}}});
    addText(1, 0, "Here you go, Ilse!");

    return chat;
}
}  // namespace

// Replaces the player and the album until OnDestroyed(), so that the chat looks the same for each developer.
void GuildChatShow::OnCreated() {
    auto& player = UserStateModel::Instance();
    if (!player.Data) {
        player.Data = std::make_unique<UserData>();
        player.Initialize({});
    }

    _me = CreateMember(0);
    _originalUser = User::Own;
    User::Own = &_me;
    _originalAlbumGifts = AlbumGifts::Provider;
    AlbumGifts::Provider = [] { return AlbumGifts{.canBeUsed = true, .coinsPerShardDonation = 5}; };
    StartRoutine(ShowExampleChat());
}

void GuildChatShow::OnDestroyed() {
    User::Own = _originalUser;
    AlbumGifts::Provider = _originalAlbumGifts;
}

Routine GuildChatShow::ShowExampleChat() {
    chat->guildName->SetText("Night Owls");
    chat->emblem->SetSprite("emblem_4");
    co_await Seconds(0.1);  // until the real chat, which is empty, has been shown
    chat->chatList->UpdateMessages(CreateMessages());
    chat->chatList->ShowLastCell();
}
