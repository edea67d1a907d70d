#pragma once

#include "Engine/Lists/Spool.h"
#include "Records/Guilds/GuildMessage.h"

// The team's chat, the newest at the bottom: a row for each message, of the template that suits it.
class GuildsList : public VerticalSpoolWithMultipleRenderers {
public:
    using Message = std::shared_ptr<GuildMessage>;

    TemplateRef chatMessageRenderer, myChatMessageRenderer;
    TemplateRef donationMessageRenderer, myDonationMessageRenderer;                      // asks for lives
    TemplateRef collectionDonationMessageRenderer, myCollectionDonationMessageRenderer;  // asks for scraps
    TemplateRef pendingJoinRequestRenderer, answerJoinRequestRenderer, battlePassMessageRenderer, promotionBroadcastMessageRenderer;

    // Takes over what has changed and leaves all other rows alone: only new messages are measured. A request that is fulfilled
    // shrinks away, others just go. Tells whether there is something new.
    bool Follow(const std::vector<Message>& messages);
    void ScrollToLastCell();
    void ShowLastCell() { SetOffset(MaxOffset()); }

    Ref<SpoolRenderer> GetGuildVisibleItem(const GuildMessage& message) const;  // empty while it is out of view

private:
    std::string GetRendererForItem(const std::any& item, int index) override;
};
