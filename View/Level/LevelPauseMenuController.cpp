#include "View/Level/LevelPauseMenuController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Common/ButtonAl.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/PauseLevelButtonRenderer.h"
#include "View/Level/Popup/PauseLevelPopup.h"

COMPONENT(LevelPauseMenuController, LevelPart, settingsButton, btnSettingsIcon, optionsHolder, musicButton, sfxButton, vibrationButton,
          allButtons, OnSettingsClicked)

void LevelPauseMenuController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    auto& audio = AudioManager::Instance();
    musicButton->Initialize([&audio] { return audio.MusicEnabled(); }, [&audio](bool isOn) { audio.SetMusicEnabled(isOn); });
    sfxButton->Initialize([&audio] { return audio.SfxEnabled(); }, [&audio](bool isOn) { audio.SetSfxEnabled(isOn); });
    vibrationButton->Initialize(VibrationManager::Enabled, VibrationManager::SetEnabled);
    vibrationButton->Object().SetActive(VibrationManager::IsAvailable());
    optionsHolder->SetActive(false);
}

// The player has tapped the settings button. The switches for music, sounds and vibration slide in, and a popup offers to quit the level.
// When the popup closes, it calls CloseOptions(), which slides the switches out again.
void LevelPauseMenuController::OnSettingsClicked() {
    if (_isOpen || _levelViewController->IsSettled())
        return;
    _isOpen = true;

    settingsButton->interactable = false;
    Tween::LocalRotate(btnSettingsIcon, {0, 0, -360}, 0.3f, RotateMode::AddLocal);
    optionsHolder->SetActive(true);
    for (size_t i = 0; i < allButtons.size(); ++i)
        allButtons[i]->StartShowAnimation(0.1f * static_cast<float>(i));
    PauseLevelPopup::Show(*_levelViewController, {*this, &LevelPauseMenuController::CloseOptions});
}

// Slides the switches out again. PauseLevelPopup calls this when it closes, or when the player wants to quit the level.
void LevelPauseMenuController::CloseOptions() {
    if (!_isOpen)
        return;
    _isOpen = false;

    settingsButton->interactable = true;
    Tween::LocalRotate(btnSettingsIcon, {0, 0, 360}, 0.3f, RotateMode::AddLocal);
    auto hideOptions = [this] {
        if (!_isOpen)  // the player may have opened them again
            optionsHolder->SetActive(false);
    };
    for (auto& button : allButtons)
        button->HideAnimation().OnComplete({*this, hideOptions});
}
