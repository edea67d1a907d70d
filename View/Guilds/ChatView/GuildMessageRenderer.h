#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildMessage.h"
#include "View/User/UserProfileComponent.h"
#include "View/User/UsernameViewController.h"

// A row of the team's chat. Its data is the record that GuildsModel uses, too, so both always have the same state.
class BaseGuildChatElementRenderer : public SpoolRenderer {
public:
    std::shared_ptr<GuildMessage> Message() const { return *DataAs<std::shared_ptr<GuildMessage>>(); }
};

// A chat message that a member has written. The height of its bubble depends on the text.
class GuildMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> message, date;
    Ref<AtlasImage> holderBackground;
    std::string bubble;  // sprite of the bubble, without the ending for its size
    Ref<UsernameViewController> usernameViewController;
    Ref<UserProfileComponent> userProfileComponent;

    float LengthFor(const std::any& item, float templateLength) override;

    static std::string GetPassedTimeForFeedFormat(int64_t timestamp);  // "3h 20m ago"

private:
    struct Bubble;
    const Bubble& BubbleFor(const GuildMessage& item);
    void OnDataChanged() override;
};

class MyChatMessageRenderer : public GuildMessageRenderer {};
