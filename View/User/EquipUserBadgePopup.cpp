/*
 * Shows one badge with a button that puts it on, takes it off or explains its source. OnStart()
 * sets the button's look and text once; a tap checks the player's data again before it acts, then
 * saves and closes.
 */
#include "View/User/EquipUserBadgePopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/User/UserModel.h"
#include "View/Common/GameLocalizationUtil.h"
#include "View/Common/SolitaireUIExtensions.h"
#include "View/Common/Toast.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/User/BadgeRewardExplanationPopup.h"

COMPONENT(EquipUserBadgePopup, Popup, lblBadgeName, badgeIcon, btnEquip, OnBtnEquipClicked)

Ref<EquipUserBadgePopup> EquipUserBadgePopup::Show(int32_t badgeId) {
    auto popup = FromTemplate<EquipUserBadgePopup>("UI/UserProfile/EquipBadgePopup");
    popup->_badgeId = badgeId;
    return popup;
}

void EquipUserBadgePopup::OnStart() {
    auto& user = UserModel::Instance();
    badgeIcon->SetReward({RewardType::UserBadge, _badgeId, 0, {}});
    badgeIcon->Interactable(false);
    lblBadgeName->SetText(GameLocalizationUtil::GetBadgeName(_badgeId));
    SolitaireUIExtensions::SetMainButtonState(*btnEquip, user.IsBadgeUnlocked(_badgeId));
    btnEquip->Title->SetTerm(user.Me.badgeId == _badgeId ? "UserProfile/btn_unequip" : "UserProfile/btn_equip");
}

// Puts the badge on, or takes it off. If the player doesn't have it yet, says how to get it.
void EquipUserBadgePopup::OnBtnEquipClicked() {
    auto& user = UserModel::Instance();
    // A tap on a locked badge ends here, so the popup stays open and nothing is saved.
    if (!user.IsBadgeUnlocked(_badgeId)) {
        ExplainBadgeSource();
        return;
    }

    constexpr int32_t NoBadge = 0;
    bool isWorn = user.Me.badgeId == _badgeId;
    // The call takes the whole profile, so picture and frame are passed on unchanged. If badge 7
    // is worn, a tap for 7 sends 0, and a tap for 9 sends 9.
    user.UpdateUserProfile(user.Me.imgId, user.Me.frameId, isWorn ? NoBadge : _badgeId);
    Close();
}

void EquipUserBadgePopup::ExplainBadgeSource() {
    auto text = BadgeRewardExplanationPopup::Explain(_badgeId);
    // Empty if the current album can't bring the badge; then no toast appears.
    if (!text.empty())
        Toast::Show(text);
}
