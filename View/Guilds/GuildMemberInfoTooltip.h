#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Tooltips/TooltipPopup.h"

#include <memory>

struct GuildMemberInfo;

// What the leader can do with a member: change the role, or remove. Both ask first.
class GuildMemberInfoTooltip : public TooltipPopup {
public:
    Ref<ButtonAl> promoteButton;

    static Ref<GuildMemberInfoTooltip> Show(std::shared_ptr<GuildMemberInfo> guildMemberInfo, const SceneObject& source,
                                            TooltipPosition tooltipPosition);

private:
    bool CloseOnInsideClick() const override { return false; }
    void OnPromoteClicked();
    void OnKickMemberClicked();
    static void AskAgain(std::shared_ptr<GuildMemberInfo> member);

    std::shared_ptr<GuildMemberInfo> _guildMemberInfo;
};
