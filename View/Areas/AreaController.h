#pragma once

#include "View/Areas/AreaView.h"

// The room behind the home screen, as far as the player has furnished it.
class AreaController : public Component {
public:
    static inline Ref<AreaController> Instance;  // none outside the main scene

    Ref<SceneObject> area3DHolder;
    Ref<AreaView> area3DView;  // none when the room can't be shown

    void Initialize();

private:
    void OnCreated() override { Instance = *this; }
    void OnStarted() override;
    void Refresh();
};
