#include "View/Areas/PlayLevelStarsPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Text/Label.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(PlayLevelStarsPopup, Popup, title, OnPlayClicked)

void PlayLevelStarsPopup::Show(bool earn) {
    auto popup = FromTemplate<PlayLevelStarsPopup>("UI/Popup/HomeScreen/PlayStarsPopup");
    popup->title->term = earn ? "play_level_stars_popup_title_earn" : "play_level_stars_popup_not_enough";
}

void PlayLevelStarsPopup::OnPlayClicked() {
    Close();
    StartLevelPopup::Play();
}
