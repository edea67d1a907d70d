#pragma once

#include "Engine/Lists/Spool.h"
#include "Records/Guilds/GuildMessage.h"

// The chat of the team, with the newest message at the bottom. Each kind of message has its own template for a row.
class GuildsList : public VerticalSpoolWithMultipleRenderers {
public:
    using Message = std::shared_ptr<GuildMessage>;

    TemplateRef chatMessageRenderer, myChatMessageRenderer;
    TemplateRef donationMessageRenderer, myDonationMessageRenderer;                      // asks for lives
    TemplateRef collectionDonationMessageRenderer, myCollectionDonationMessageRenderer;  // asks for shards
    TemplateRef pendingJoinRequestRenderer, answerJoinRequestRenderer, battlePassMessageRenderer, promotionBroadcastMessageRenderer;

    // Changes the list to these messages. Keeps the rows of known messages, so only new messages have to be measured. Rows of fulfilled
    // requests shrink away; all other removed rows disappear at once. Returns true if there is a new message.
    bool UpdateMessages(const std::vector<Message>& messages);
    void ScrollToLastCell();
    void ShowLastCell() { SetOffset(MaxOffset()); }

    Ref<SpoolRenderer> GetGuildVisibleItem(const GuildMessage& message) const;  // empty while the row is scrolled out of view

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};
