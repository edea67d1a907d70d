#include "View/Guilds/ChatView/GuildsList.h"

#include "Engine/Templates/ComponentTable.h"

#include <unordered_map>

COMPONENT(GuildsList, VerticalSpoolWithMultipleRenderers, chatMessageRenderer, myChatMessageRenderer, donationMessageRenderer,
          myDonationMessageRenderer, collectionDonationMessageRenderer, myCollectionDonationMessageRenderer, pendingJoinRequestRenderer,
          answerJoinRequestRenderer, battlePassMessageRenderer, promotionBroadcastMessageRenderer)

static const GuildMessage& MessageAs(const std::any& item) { return **std::any_cast<GuildsList::Message>(&item); }

// Returns the template for the row of a message. The player's own requests have no button for helping.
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

// Returns true if the message asked for help and enough members have helped.
static bool IsFulfilled(const GuildMessage& message) {
    return (message.donationMessage && message.donationMessage->IsCompleted()) ||
           (message.collectionDonationMessage && message.collectionDonationMessage->IsCompleted());
}

// Goes through the rows and the messages at the same time, from the oldest to the newest, and makes the rows equal to the messages.
bool GuildsList::UpdateMessages(const std::vector<Message>& messages) {
    if (Items().empty()) {
        SetItems(std::vector<std::any>(messages.begin(), messages.end()));
        return !messages.empty();
    }

    std::unordered_map<const GuildMessage*, size_t> messageIndices;
    for (size_t i = 0; i < messages.size(); ++i)
        messageIndices[messages[i].get()] = i;

    bool hasNewMessage = false;
    size_t nextMessage = 0;
    int row = 0;
    while (nextMessage < messages.size() || row < static_cast<int>(Items().size())) {
        bool isAfterLastRow = row == static_cast<int>(Items().size());
        auto* rowMessage = isAfterLastRow ? nullptr : &MessageAs(Items()[row]);
        auto rowIndex = messageIndices.find(rowMessage);
        bool isInMessages = rowIndex != messageIndices.end();

        bool isRowRight = isInMessages && rowIndex->second == nextMessage;
        if (isRowRight) {
            ++row;
            ++nextMessage;
            continue;
        }
        if (!isAfterLastRow && IsBeingRemoved(row)) {  // it is shrinking, and disappears from the list by itself
            ++row;
            continue;
        }

        // The row's message was deleted, or has moved up in the chat. All messages before nextMessage already have their rows further up.
        bool mustRemoveRow = !isAfterLastRow && (!isInMessages || rowIndex->second < nextMessage);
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

        // The next message has no row yet: either all rows are done, or this row shows a later message.
        InsertItem(row, messages[nextMessage]);
        ++row;
        ++nextMessage;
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
