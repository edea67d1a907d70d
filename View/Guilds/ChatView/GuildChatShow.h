#pragma once

#include "Model/Rewards/AlbumGifts.h"
#include "View/Guilds/ChatView/GuildChatView.h"

// Shows a chat with all kinds of messages, for ./play --show UI/GuildChatShow. The player is Tilda.
class GuildChatShow : public Component {
public:
    Ref<GuildChatView> chat;

private:
    void OnCreated() override;
    void OnDestroyed() override;
    Routine ShowExampleChat();

    User _me;
    const User* _originalUser = nullptr;
    AlbumGifts (*_originalAlbumGifts)() = nullptr;
};
