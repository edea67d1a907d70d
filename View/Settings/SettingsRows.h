#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Common/ToggleControl.h"

// The switches and buttons of the settings, on their page and in their popup. Each is optional, and what the device or the
// server doesn't have is hidden.
class SettingsRows : public Component {
public:
    Ref<ToggleControl> musicToggle, sfxToggle, vibrateToggle, hintControl, notificationToggle;
    Ref<SceneObject> notificationsHolder, btnSupport, btnShare, discordButton, btnInstagram, btnFacebook, saveProgressBtn;
    Ref<SceneObject> fbRewardHolder;
    Ref<Label> fbRewardLbl;
    std::vector<Ref<SceneObject>> rows;  // of buttons: one without any goes, too
    Ref<AtlasImage> panel;               // of the sheet they stand on

    static bool HasNotificationSettings();

private:
    void OnCreated() override;
    void OnStarted() override;
    void Connect(const Ref<ToggleControl>& control, bool (*isOn)(), void (*set)(bool));
    void ShowWhatIsThere();
    void UpdateFacebookReward();
    void OnNotificationsToggle();
    void OnChangeUsernameClicked();
    void OnSaveProgressClicked();
    void OnSupportClicked();
    void OnDiscordClicked();
    void OnShareClicked();
    void OnInstagramClicked();
    void OnFacebookClicked();
};
