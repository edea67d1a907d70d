#pragma once

#include "View/Debug/DebugPopup.h"

class SettingsPopup : public Popup {
public:
    Ref<SceneObject> btnDebug;

    static Ref<SettingsPopup> Show();

private:
    void OnStart() override;
    void OnDebugClicked() { DebugPopup::Show(); }
};
