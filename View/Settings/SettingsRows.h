#pragma once

#include "View/Common/ButtonAl.h"
#include "View/Common/ToggleControl.h"

// The switches and buttons of the settings, on the settings page and in the settings popup. References to parts that a template doesn't
// have are empty. Hides the switches that the device or the server doesn't support.
class SettingsRows : public Component {
public:
    Ref<ToggleControl> musicToggle, sfxToggle, vibrateToggle, hintControl, notificationToggle;
    Ref<SceneObject> vibrationHolder, notificationsHolder, btnSupport, btnShare, discordButton, btnInstagram, btnFacebook, saveProgressBtn;
    Ref<SceneObject> fbRewardHolder;
    Ref<Label> fbRewardLbl;
    std::vector<Ref<SceneObject>> rows;  // rows of buttons; a row without visible buttons is hidden
    Ref<AtlasImage> panel;               // the background of the switches and buttons

    static bool HasNotificationSettings();
    void ShowSavedValues();  // updates all switches, because the page and the popup can change the same settings

private:
    void OnCreated() override;
    void OnStarted() override;
    void ConnectToggle(const Ref<ToggleControl>& control, bool (*isOn)(), void (*set)(bool));
    void ShowAvailableRows();
    void UpdateFacebookReward();
    void OnNotificationsToggle();
    void OnChangeUsernameClicked();
    void OnSaveProgressClicked();
    void OnSupportClicked();
    void OnDiscordClicked();
    void OnShareClicked();
    void OnInstagramClicked();
    void OnFacebookClicked();

    struct Setting {
        Ref<ToggleControl> control;
        bool (*isOn)();  // returns what is saved
    };
    std::vector<Setting> _settings;
};
