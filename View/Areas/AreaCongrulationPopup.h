#pragma once

#include "Engine/Images/RectMask.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Popup/Popup.h"

// Congratulates the player on a finished room. Closes by itself after some seconds.
class AreaCongrulationPopup : public Popup {
public:
    Ref<RectMask> titleMask;
    Ref<CanvasGroup> canvasGroup;
    Ref<SceneObject> characterImage;

    static void Show();

private:
    void OnStart() override;
    Routine Celebrate();
};
