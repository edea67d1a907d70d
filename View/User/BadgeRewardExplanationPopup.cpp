/*
 * Fills a popup with the icon, name and source of one badge, and previews it on the player's own
 * profile. Explain() needs no open popup, so EquipUserBadgePopup also calls it for a toast.
 */
#include "View/User/BadgeRewardExplanationPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Collection/CollectionModel.h"
#include "Model/User/UserModel.h"
#include "Utility/Contains.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Common/GameLocalizationUtil.h"
#include "View/Rewards/RewardRenderer.h"
#include "View/User/UserProfileComponent.h"

COMPONENT(BadgeRewardExplanationPopup, Popup, lblBadgeName, lblDescription, badgeIcon, userProfile)

Ref<BadgeRewardExplanationPopup> BadgeRewardExplanationPopup::Show(int32_t badgeId) {
    auto popup = FromTemplate<BadgeRewardExplanationPopup>("UI/UserProfile/BadgeRewardExplanationPopup");
    // OnStart() reads the id, so it must be set before that runs.
    popup->_badgeId = badgeId;
    return popup;
}

std::string BadgeRewardExplanationPopup::Explain(int32_t badgeId) {
    auto& album = CollectionModel::Instance();
    auto albumBadges = album.GetPossibleBadgeRewardIds();
    bool isInAlbum = Contains(albumBadges, badgeId);
    // The text names the current album as the source, so it would be wrong for other badges.
    if (!isInAlbum)
        return {};
    return StringExtensions::SwapPlaceholders(Words::Translate("UserProfile/equip_collection"),
                                              {GameLocalizationUtil::GetBadgeName(badgeId), album.GetLocalizedThemeName()});
}

void BadgeRewardExplanationPopup::OnStart() {
    badgeIcon->SetReward({RewardType::UserBadge, _badgeId, 0, {}});
    badgeIcon->Interactable(false);
    lblBadgeName->SetText(GameLocalizationUtil::GetBadgeName(_badgeId));
    lblDescription->SetText(Explain(_badgeId));
    userProfile->SetUser(UserModel::Instance().Me);
    // Must follow SetUser(), which puts the player's own badge there.
    userProfile->SetBadge(_badgeId);
}
