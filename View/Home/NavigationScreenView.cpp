#include "View/Home/NavigationScreenView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Analytics/AnalyticsTracker.h"

COMPONENT(NavigationScreenView, Component)

void NavigationScreenView::Selected() { AnalyticsTracker::LogEvent("ScreenSelected", {{"screen", Object().Name()}}); }

void NavigationScreenView::SetVisible(bool isShown) {
    auto group = Object().GetOrAdd<CanvasGroup>();
    group->alpha = isShown ? 1 : 0;
    group->blocksTouches = isShown;
}
