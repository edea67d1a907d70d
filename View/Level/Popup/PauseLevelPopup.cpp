#include "View/Level/Popup/PauseLevelPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"

COMPONENT(PauseLevelPopup, Popup, OnQuitLevelClicked)

Ref<PauseLevelPopup> PauseLevelPopup::Show(LevelViewController& levelViewController, Callback<> onClose) {
    auto popup = FromTemplate<PauseLevelPopup>("UI/Popup/Level/PauseLevelPopup");
    popup->_levelViewController = levelViewController;
    popup->_closeCallback = std::move(onClose);
    AnalyticsTracker::LogEvent("ShowLevelPauseMenu");
    return popup;
}

// Closes the switches of the pause menu. This popup stays open, in case the player doesn't quit after all.
void PauseLevelPopup::OnQuitLevelClicked() {
    QuitLevelPopup::Show(*_levelViewController, QuitReason::ForceQuit);
    _closeCallback();
}

void PauseLevelPopup::OnClose() { _closeCallback(); }
