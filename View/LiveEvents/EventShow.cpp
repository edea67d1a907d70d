#include "View/LiveEvents/EventShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/LiveEvents/LiveEventPopups.h"

COMPONENT(EventShow, Component, messages, ShowTutorial, ShowPreview, ShowMessage)

void EventShow::ShowTutorial() { LiveEventTutorialPopup::Show("UI/Popup/LiveEvents/SuperCopterTutorial", nullptr); }
void EventShow::ShowPreview() { LiveEventPreviewPopup::Show("UI/Popup/HomeScreen/HappyMeal/HappyMealPreviewPopup", 77); }
