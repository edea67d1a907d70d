#include "View/Guilds/ChatView/GuildsList.h"

#include "Engine/Templates/ComponentTable.h"

#include <unordered_map>

COMPONENT(GuildsList, VerticalSpoolWithMultipleRenderers, chatMessageRenderer, myChatMessageRenderer, donationMessageRenderer,
          myDonationMessageRenderer, collectionDonationMessageRenderer, myCollectionDonationMessageRenderer, pendingJoinRequestRenderer,
          answerJoinRequestRenderer, battlePassMessageRenderer, promotionBroadcastMessageRenderer)

static const GuildMessage& MessageOf(const std::any& item) { return **std::any_cast<GuildsList::Message>(&item); }

std::string GuildsList::GetRendererForItem(const std::any& item, int) {
    auto& message = MessageOf(item);
    bool isMine = message.IsMine();
    auto& row = message.donationMessage                ? (isMine ? myDonationMessageRenderer : donationMessageRenderer)
                : message.collectionDonationMessage    ? (isMine ? myCollectionDonationMessageRenderer : collectionDonationMessageRenderer)
                : message.pendingJoinRequest           ? pendingJoinRequestRenderer
                : message.answerPendingRequest         ? answerJoinRequestRenderer
                : message.battlePassMessage            ? battlePassMessageRenderer
                : message.promoteBroadcastGuildMessage ? promotionBroadcastMessageRenderer
                : isMine                               ? myChatMessageRenderer
                                                       : chatMessageRenderer;
    return row.path;
}

static bool IsFulfilled(const GuildMessage& message) {
    return (message.donationMessage && message.donationMessage->IsCompleted()) ||
           (message.collectionDonationMessage && message.collectionDonationMessage->IsCompleted());
}

bool GuildsList::Follow(const std::vector<Message>& messages) {
    if (Items().empty()) {
        SetItems(std::vector<std::any>(messages.begin(), messages.end()));
        return !messages.empty();
    }
    std::unordered_map<const GuildMessage*, size_t> places;
    for (size_t i = 0; i < messages.size(); ++i)
        places[messages[i].get()] = i;
    bool hasNew = false;
    size_t next = 0;  // index of the next message
    for (int row = 0; next < messages.size() || row < static_cast<int>(Items().size());) {
        if (row < static_cast<int>(Items().size())) {
            auto& shown = MessageOf(Items()[row]);
            auto place = places.find(&shown);
            if (place != places.end() && place->second == next) {
                ++row;
                ++next;
                continue;
            }
            if (IsShrinkingAway(row)) {
                ++row;
                continue;
            }
            if (place == places.end() || place->second < next) {
                auto count = Items().size();
                IsFulfilled(shown) ? ShrinkAway(row) : RemoveItem(row);
                row += Items().size() == count;
                continue;
            }
        }
        InsertItem(row++, messages[next++]);
        hasNew = true;
    }
    return hasNew;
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
        if (&MessageOf(Items()[i]) == &message)
            return RowOf(i);
    return {};
}
