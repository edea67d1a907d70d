#include "View/Guilds/ChatView/GuildMessageRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/DateTime.h"

#include <algorithm>

COMPONENT(BaseGuildChatElementRenderer, SpoolRenderer)
COMPONENT(GuildMessageRenderer, BaseGuildChatElementRenderer, message, date, holderBackground, bubble, usernameViewController,
          userProfileComponent)
COMPONENT(MyChatMessageRenderer, GuildMessageRenderer)

// The bubble has three fixed sizes, because its texture of felt would look wrong if it was stretched.
struct GuildMessageRenderer::Bubble {
    int maxLines;
    const char* size;   // ending of the sprite's name
    float extraHeight;  // compared with the first size
};

// Returns the smallest speech bubble that has room for the text.
const GuildMessageRenderer::Bubble& GuildMessageRenderer::BubbleFor(const GuildMessage& item) {
    static constexpr Bubble Bubbles[] = {{1, "_low", 0}, {3, "_medium", 60}, {INT32_MAX, "_high", 140}};
    int lines = item.chatMessage ? message->CountLines(item.chatMessage->message) : 1;
    return *std::find_if(std::begin(Bubbles), std::end(Bubbles), [&](auto& candidate) { return lines <= candidate.maxLines; });
}

float GuildMessageRenderer::LengthFor(const std::any& item, float templateLength) {
    auto& guildMessage = *std::any_cast<const std::shared_ptr<GuildMessage>&>(item);
    return templateLength + BubbleFor(guildMessage).extraHeight;
}

// Shows what a member has written, in a speech bubble, with the name and the picture of the member.
void GuildMessageRenderer::OnDataChanged() {
    auto& guildMessage = *Message();
    if (!guildMessage.chatMessage)
        return;

    holderBackground->SetSprite(bubble + BubbleFor(guildMessage).size);  // such as "chat_bubble" + "_low" for a single line
    message->SetText(guildMessage.chatMessage->message);
    date->SetText(GetPassedTimeForFeedFormat(guildMessage.createdTimestamp));
    // If the player has written this message, shows the player's current name, not the one in the message.
    usernameViewController->SetUser(guildMessage.userMsg.GetProperUserInfo());
    userProfileComponent->SetUser(guildMessage.userMsg);
}

// Returns how long ago something was, such as "3h 20m ago" or "2d ago".
std::string GuildMessageRenderer::GetPassedTimeForFeedFormat(int64_t timestamp) {
    auto span = TimeSpan::Milliseconds(GameTime::UtcNowTimestamp() - timestamp);
    auto format = [](const char* term, int64_t first, int64_t second = 0) {
        return StringExtensions::SwapPlaceholders(Words::Translate(term),
                                                  {std::to_string(std::max<int64_t>(1, first)), std::to_string(second)});
    };

    auto hours = static_cast<int64_t>(span.TotalHours());
    if (hours < 1)
        return format("Guilds/message_minutes_ago", static_cast<int64_t>(span.TotalMinutes()));
    if (hours < 24) {
        if (span.Minutes() > 0)
            return format("Guilds/message_hours_mins_ago", hours, span.Minutes());
        return format("Guilds/message_hours_ago", hours);
    }
    if (span.Hours() > 0)
        return format("Guilds/message_days_hours_ago", span.Days(), span.Hours());
    return format("Guilds/message_days_ago", span.Days());
}
