#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

class UserBadgeRewardRenderer;

// Lets the player put on a badge, or take it off.
class EquipUserBadgePopup : public Popup {
public:
    Ref<Label> lblBadgeName;
    Ref<UserBadgeRewardRenderer> badgeIcon;
    Ref<ButtonAl> btnEquip;

    static Ref<EquipUserBadgePopup> Show(int32_t badgeId);

private:
    void OnStart() override;
    void OnBtnEquipClicked();
    void ExplainBadgeSource();

    int32_t _badgeId = 0;
};
