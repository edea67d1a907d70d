#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Model/Badges/NotificationBadge.h"

// The dot on a button that tells the player that something waits there. Hidden if nothing waits, or if the data for it can't be determined.
class NotificationBadgeView : public Component {
public:
    BadgeType badgeType = BadgeType::None;
    Ref<SceneObject> holder;
    Ref<Label> amountLabel;
    Ref<AtlasImage> notificationBadge;
    Ref<SceneObject> exclamationMark;  // replaces the label if there is no number; may be empty

    void SetBadgeType(BadgeType type);
    void UpdateView();

private:
    void OnCreated() override;
    void FollowBadge();
};
