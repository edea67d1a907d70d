#pragma once

#include "Engine/Layout/RowLayout.h"
#include "View/Debug/DebugPopup.h"

class SettingsPopup : public Popup {
public:
    Ref<SceneObject> btnDebug;
    Ref<AtlasImage> panel;
    Ref<RowLayout> settings;

    static Ref<SettingsPopup> Show();

private:
    void OnStart() override;
    void OnDebugClicked() { DebugPopup::Show(); }
};
