#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Mechanics/Dough/Dough.h"
#include "View/Level/TableViewRenderer.h"

// A rolling pin that rolls a dough out to its full size again.
class RollingPinViewRenderer : public Component {
public:
    Ref<AtlasImage> myImage;
    void StartAnimation(SceneObject& dough, const DoughSettings& settings);

private:
    Routine AnimateFlow(Vector3 end);
};

// View of a sheet of dough below its cards. It shrinks with each move. Its counter shows how many moves are left until the rolling pin
// rolls it out again.
class DoughViewRenderer : public ElementViewRenderer<Dough> {
public:
    Ref<SceneObject> myPanelRect, counterHolder;
    Ref<Label> lblCounter;

    void Initialize() override;
    void UpdateView() override { AnimateSize(0); }
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    void OnFinishedOpening() override;

    void AnimateSize(float duration);  // shows the current size
    void StartRollingPin() { _rollingPin->StartAnimation(*myPanelRect, Data->SettingsInfo); }

private:
    struct State {
        Vector2 size;
        bool isShown = false;
        bool operator==(const State&) const = default;
    };

    State _shownState;  // the state that the view shows, or that a running animation leads to
    Ref<RollingPinViewRenderer> _rollingPin;
};
