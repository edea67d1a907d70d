#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Tooltips/TooltipPopup.h"

#include <memory>

struct GuildMemberInfo;

// A tooltip in which the leader changes the role of a member or removes the member. Both have to be confirmed.
class GuildMemberInfoTooltip : public TooltipPopup {
public:
    Ref<ButtonAl> promoteButton;

    static Ref<GuildMemberInfoTooltip> Show(std::shared_ptr<GuildMemberInfo> guildMemberInfo, const SceneObject& source,
                                            TooltipPosition tooltipPosition);

private:
    bool CloseOnInsideClick() const override { return false; }
    void OnPromoteClicked();
    void OnKickMemberClicked();
    static void AskToConfirmKick(std::shared_ptr<GuildMemberInfo> member);

    std::shared_ptr<GuildMemberInfo> _guildMemberInfo;
};
