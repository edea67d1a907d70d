#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/LevelPart.h"

class ButtonAl;
class PauseLevelButtonRenderer;

// The settings button of the level screen. It slides in the switches for music, sounds and vibration, and opens the pause popup below them.
class LevelPauseMenuController : public LevelPart {
public:
    Ref<ButtonAl> settingsButton;
    Ref<SceneObject> btnSettingsIcon, optionsHolder;
    Ref<PauseLevelButtonRenderer> musicButton, sfxButton, vibrationButton;
    std::vector<Ref<PauseLevelButtonRenderer>> allButtons;  // from top to bottom

    void Initialize(LevelViewController& level) override;

private:
    void OnSettingsClicked();
    void CloseOptions();

    Ref<LevelViewController> _levelViewController;
    bool _isOpen = false;
};
