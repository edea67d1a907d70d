/*
 * Gives the particles the badge's gradient from the settings; without one, they keep the gradient
 * they had.
 */
#include "View/User/UserBadgeVfx.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(UserBadgeVfx, Component, colorToAddress)

void UserBadgeVfx::SetBadgeId(int32_t badgeId) {
    if (auto* gradient = VisualSettings::Instance().GetUserBadgeGradient(badgeId))
        colorToAddress->gradient = *gradient;
}
