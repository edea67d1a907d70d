#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

class UserBadgeRewardRenderer;

// A patch, to wear or to take off.
class EquipUserBadgePopup : public Popup {
public:
    Ref<Label> lblBadgeName;
    Ref<UserBadgeRewardRenderer> badgeIcon;
    Ref<ButtonAl> btnEquip;

    static Ref<EquipUserBadgePopup> Show(int32_t badgeId);

private:
    void OnStart() override;
    void OnBtnEquipClicked();
    void SayWhereItComesFrom();

    int32_t _badgeId = 0;
};
