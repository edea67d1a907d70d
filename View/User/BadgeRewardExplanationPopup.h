#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

class UserBadgeRewardRenderer;
class UserProfileComponent;

// Shows a badge that the player doesn't have: how to get it, and how it would look.
class BadgeRewardExplanationPopup : public Popup {
public:
    Ref<Label> lblBadgeName, lblDescription;
    Ref<UserBadgeRewardRenderer> badgeIcon;
    Ref<UserProfileComponent> userProfile;

    static Ref<BadgeRewardExplanationPopup> Show(int32_t badgeId);
    static std::string Explain(int32_t badgeId);  // returns how to get the badge; empty if the current album doesn't have it

private:
    void OnStart() override;

    int32_t _badgeId = 0;
};
