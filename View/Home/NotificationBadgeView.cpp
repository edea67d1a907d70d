#include "View/Home/NotificationBadgeView.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(NotificationBadgeView, Component, badgeType, holder, amountLabel, notificationBadge, exclamationMark)

void NotificationBadgeView::OnCreated() { FollowBadge(); }

void NotificationBadgeView::SetBadgeType(BadgeType type) {
    if (type == badgeType)
        return;

    if (auto* oldBadge = NotificationBadge::Find(badgeType))
        oldBadge->OnSignal.Unsubscribe(*this);
    badgeType = type;
    FollowBadge();
}

void NotificationBadgeView::FollowBadge() {
    if (auto* badge = NotificationBadge::Find(badgeType))
        badge->OnSignal.Subscribe(*this, &NotificationBadgeView::UpdateView);
    UpdateView();
}

// Shows a dot with a number or an exclamation mark if something waits for the player, and nothing otherwise.
void NotificationBadgeView::UpdateView() {
    BadgeData data;
    if (auto* badge = NotificationBadge::Find(badgeType))
        Guard(NameOf(badgeType), [&] { data = badge->GetData(); });

    holder->SetActive(data.IsActive());
    notificationBadge->SetSprite(data.IsRed ? "notification_red" : "notification_green");
    amountLabel->SetText(data.GetValue());

    bool showsMark = exclamationMark && data.GetValue() == BadgeData::ExclamationMark;
    amountLabel->Object().SetActive(!showsMark);
    if (exclamationMark)
        exclamationMark->SetActive(showsMark);
}
