#pragma once

#include "Model/Rewards/AlbumGifts.h"
#include "View/Guilds/ChatView/GuildChatView.h"

// Behind ./play --show UI/GuildChatShow: a team that says and asks for everything there is. We are Tilda.
class GuildChatShow : public Component {
public:
    Ref<GuildChatView> chat;

private:
    void OnCreated() override;
    void OnDestroyed() override;
    Routine Talk();

    User _me;
    const User* _realMe = nullptr;
    AlbumGifts (*_realAlbum)() = nullptr;
};
