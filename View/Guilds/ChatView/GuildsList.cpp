#include "View/Guilds/ChatView/GuildsList.h"

#include "Engine/Templates/ComponentTable.h"

#include <unordered_map>

COMPONENT(GuildsList, VerticalSpoolWithMultipleRenderers, chatMessageRenderer, myChatMessageRenderer, donationMessageRenderer,
          myDonationMessageRenderer, collectionDonationMessageRenderer, myCollectionDonationMessageRenderer, pendingJoinRequestRenderer,
          answerJoinRequestRenderer, battlePassMessageRenderer, promotionBroadcastMessageRenderer)

static const GuildMessage& MessageAs(const std::any& item) { return **std::any_cast<GuildsList::Message>(&item); }

std::string GuildsList::GetRendererForItem(const std::any& item, int) {
    auto& message = MessageAs(item);
    bool isMine = message.IsMine();
    if (message.donationMessage)
        return (isMine ? myDonationMessageRenderer : donationMessageRenderer).path;
    if (message.collectionDonationMessage)
        return (isMine ? myCollectionDonationMessageRenderer : collectionDonationMessageRenderer).path;
    if (message.pendingJoinRequest)
        return pendingJoinRequestRenderer.path;
    if (message.answerPendingRequest)
        return answerJoinRequestRenderer.path;
    if (message.battlePassMessage)
        return battlePassMessageRenderer.path;
    if (message.promoteBroadcastGuildMessage)
        return promotionBroadcastMessageRenderer.path;
    return (isMine ? myChatMessageRenderer : chatMessageRenderer).path;
}

static bool IsFulfilled(const GuildMessage& message) {
    return (message.donationMessage && message.donationMessage->IsCompleted()) ||
           (message.collectionDonationMessage && message.collectionDonationMessage->IsCompleted());
}

bool GuildsList::UpdateMessages(const std::vector<Message>& messages) {
    if (Items().empty()) {
        SetItems(std::vector<std::any>(messages.begin(), messages.end()));
        return !messages.empty();
    }

    std::unordered_map<const GuildMessage*, size_t> indices;
    for (size_t i = 0; i < messages.size(); ++i)
        indices[messages[i].get()] = i;

    bool hasNewMessage = false;
    size_t next = 0;  // index of the next message
    int row = 0;
    while (next < messages.size() || row < static_cast<int>(Items().size())) {
        bool isAtEnd = row == static_cast<int>(Items().size());
        auto* rowMessage = isAtEnd ? nullptr : &MessageAs(Items()[row]);
        auto rowIndex = indices.find(rowMessage);
        if (rowIndex != indices.end() && rowIndex->second == next) {
            ++row;
            ++next;
            continue;
        }
        if (!isAtEnd && IsBeingRemoved(row)) {
            ++row;
            continue;
        }

        bool mustRemoveRow = !isAtEnd && (rowIndex == indices.end() || rowIndex->second < next);
        if (mustRemoveRow) {
            auto rowCount = Items().size();
            if (IsFulfilled(*rowMessage))
                RemoveWithAnimation(row);
            else
                RemoveItem(row);
            bool isStillInList = Items().size() == rowCount;  // until it has shrunk away
            if (isStillInList)
                ++row;
            continue;
        }

        InsertItem(row, messages[next]);
        ++row;
        ++next;
        hasNewMessage = true;
    }
    return hasNewMessage;
}

// Scrolls to the end. From far away it jumps first, and scrolls only the last part.
void GuildsList::ScrollToLastCell() {
    constexpr float Speed = 2000;
    float end = MaxOffset();
    if (Offset() < end - ViewLength())
        SetOffset(end - ViewLength());
    ScrollTo(end, Speed);
}

Ref<SpoolRenderer> GuildsList::GetGuildVisibleItem(const GuildMessage& message) const {
    for (int i = static_cast<int>(Items().size()) - 1; i >= 0; --i)
        if (&MessageAs(Items()[i]) == &message)
            return RowOf(i);
    return {};
}
