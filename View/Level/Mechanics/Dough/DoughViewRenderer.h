#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/TableElements/Dough.h"
#include "View/Level/TableViewRenderer.h"

// Rolls over a dough that has sprung back.
class RollingPinViewRenderer : public Component {
public:
    Ref<AtlasImage> myImage;
    void StartAnimation(SceneObject& dough, const DoughSettings& settings);

private:
    Routine AnimateFlow(Vector3 end);
};

// A sheet of dough below its cards; its number counts down to the pin.
class DoughViewRenderer : public TableViewRenderer {
public:
    static Ref<TableViewRenderer> Create(Dough& dough, Ref<SceneObject> parent);

    Ref<SceneObject> myPanelRect, counterHolder;
    Ref<Label> lblCounter;

    Dough* GetData() const override { return _dough; }
    void Initialize() override;
    void FlyIn(float delay) override;
    void OnFinishedOpening() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

    void UpdateCounter();
    void AnimateSize(float duration);  // to what the dough is now
    void StartRollingPin() { _rollingPin->StartAnimation(*myPanelRect, _dough->SettingsInfo); }

private:
    Dough* _dough = nullptr;
    Ref<RollingPinViewRenderer> _rollingPin;
    bool _shown = true;
};
