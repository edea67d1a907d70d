#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Model/Badges/NotificationBadge.h"

// The dot on a button. It hides while nothing waits, and also when it can't find out.
class NotificationBadgeView : public Component {
public:
    BadgeType badgeType = BadgeType::None;
    Ref<SceneObject> holder;
    Ref<Label> amountLabel;
    Ref<AtlasImage> notificationBadge;
    Ref<SceneObject> exclamationMark;  // takes the label's place; optional

    void SetBadgeType(BadgeType type);
    void UpdateView();

private:
    void OnCreated() override;
    void Bind();
};
