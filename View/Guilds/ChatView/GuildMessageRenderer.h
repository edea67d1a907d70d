#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Guilds/GuildMessage.h"
#include "View/User/UserProfileComponent.h"
#include "View/User/UsernameViewController.h"

// A row of the team's chat. Its item is the record that the GuildsModel has, too, so that both always know the same.
class BaseGuildChatElementRenderer : public SpoolRenderer {
public:
    std::shared_ptr<GuildMessage> Message() const { return *DataAs<std::shared_ptr<GuildMessage>>(); }
};

// What somebody says. The bubble is as high as the text needs.
class GuildMessageRenderer : public BaseGuildChatElementRenderer {
public:
    Ref<Label> message, date;
    Ref<AtlasImage> holderBackground;
    std::string bubble;  // its sprite, without the size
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
