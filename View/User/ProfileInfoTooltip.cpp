/*
 * Keeps only the user's id from Show(), and a tap opens the full profile with it.
 */
#include "View/User/ProfileInfoTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/User/User.h"
#include "View/User/UserProfilePopup.h"

COMPONENT(ProfileInfoTooltip, TooltipPopup, Click)

Ref<ProfileInfoTooltip> ProfileInfoTooltip::Show(const User& user, const SceneObject& source, TooltipPosition tooltipPosition) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/Guilds/ProfileInfoTooltip")->Object().Get<ProfileInfoTooltip>();
    tooltip->_userId = user.id;
    tooltip->ShowInternal(source, tooltipPosition);
    return tooltip;
}

void ProfileInfoTooltip::Click() {
    // CloseOnInsideClick() returns false, so the tooltip is closed here, before the profile opens.
    Close();
    UserProfilePopup::Show(_userId);
}
