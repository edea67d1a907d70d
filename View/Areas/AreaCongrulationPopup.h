#pragma once

#include "Engine/Images/RectMask.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Popup/Popup.h"

// A finished room. Goes by itself.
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
