#pragma once

#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"
#include "View/Level/TableViewRenderer.h"

// A box around a group of cards, with a lid that slides over one half of them.
class SliderBoxViewRenderer final : public ElementViewRenderer<SliderBox> {
public:
    Ref<SceneObject> myPanelRect, lid;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override { PopIn(delay); }
    void OnShownBoosterInfo() override { Object().SetActive(false); }
    void OnHideBoosterInfo() override { Object().SetActive(true); }

private:
    struct State {
        SliderBoxStartState lid;
        bool isShown;
    };

    Vector3 LidPosition() const;
    void PopIn(float delay);
    void SlideLid();
    void Vanish();

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
};
