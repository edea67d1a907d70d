#include "View/LiveEvents/LiveEventPopups.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Areas/AreaController.h"
#include "View/Home/MainScreenController.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(LiveEventTutorialPopup, Popup, elements, OnTap)
COMPONENT(LiveEventPreviewPopup, Popup, lockLabel, OnBtnBeatClicked)

// Explains an event with pictures that appear one after the other. `callback` runs when the player closes the popup.
Ref<LiveEventTutorialPopup> LiveEventTutorialPopup::Show(std::string_view path, Callback<> callback) {
    auto popup = FromTemplate<LiveEventTutorialPopup>(path);
    popup->_callback = std::move(callback);
    for (auto& element : popup->elements)
        element->SetLocalScale(0);

    // Hide the bars of the home page only while the player is there, not on the other pages of the main screen.
    popup->_hidesHome = AreaController::Instance && MainScreenController::Instance->IsHomeScreenSelected();
    if (popup->_hidesHome)
        AreaController::Instance->DoInstantHideUI();
    return popup;
}

// Hides a popup while the player reads the explanation of its event.
void LiveEventTutorialPopup::ShowInsteadOf(Popup& popup, std::string_view path) {
    auto group = popup.Object().GetOrAdd<CanvasGroup>();
    auto showPopupAgain = [&popup, group] {
        group->SetVisible(true);
        TweenExtensions::DOFullScale(popup.mainHolder, Vector3::All(1.005f), 0.1f, 0.1f);
    };
    auto tutorial = Show(path, {popup, showPopupAgain});
    tutorial->fadeBackground = false;  // the other popup has already dimmed the screen
    group->SetVisible(false);
}

void LiveEventTutorialPopup::OnClose() {
    _callback();
    if (_hidesHome && AreaController::Instance)
        AreaController::Instance->ReturnUIAnimation();
}

void LiveEventTutorialPopup::OnStart() { StartRoutine(Reveal()); }

Routine LiveEventTutorialPopup::Reveal() {
    for (auto& element : std::vector(elements))
        co_await Tween::Scale(element, 1, 0.3f);
    _isAnimating = false;
}

void LiveEventTutorialPopup::OnTap() {
    if (!_isAnimating)
        Close();
}

// Announces an event that the player unlocks after winning this number of levels.
Ref<LiveEventPreviewPopup> LiveEventPreviewPopup::Show(std::string_view path, int wonLevels) {
    auto popup = FromTemplate<LiveEventPreviewPopup>(path);
    auto unlockLevel = std::to_string(wonLevels + 1);
    popup->lockLabel->SetText(StringExtensions::SwapPlaceholders(Words::Translate("LuckyMail/unlock_level_popup"), {unlockLevel}));
    return popup;
}

void LiveEventPreviewPopup::OnBtnBeatClicked() {
    Close();
    StartLevelPopup::Play();
}
