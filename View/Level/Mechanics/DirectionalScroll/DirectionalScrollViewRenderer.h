#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Mechanics/DirectionalScroll/DirectionalScroll.h"
#include "View/Level/RiderLayer.h"

// View of a directional scroll: a quilted belt that moves with its cards. A vacuum cleaner at the end of the belt seems to pull them in.
class DirectionalScrollViewRenderer : public ElementViewRenderer<DirectionalScroll> {
public:
    Ref<SceneObject> myPanelRect;  // as large as the visible part of the belt
    Ref<CanvasGroup> raycastCanvasGroup;
    Ref<AtlasImage> raycastImage;  // the whole belt
    Ref<SceneObject> vacuumCleaner;
    Ref<AtlasImage> flowImage;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    void OnFinishedOpening() override;
    std::optional<Rect> VisibleRect() const override;
    Ref<SceneObject> HintTarget() const override;  // the card that is nearest to the end of the belt
    void MoveToOriginalSiblingIndex() override;
    void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnShownBoosterInfo() override { vacuumCleaner->SetActive(false); }
    void OnHideBoosterInfo() override { vacuumCleaner->SetActive(true); }

protected:
    virtual float MaxRunDuration() const;

private:
    struct State {
        float movedBy;
        bool isShown;
    };

    void Run(bool usesVacuumCleaner);
    void Show(bool isShown);
    Routine AnimateVacuumCleaner(float delay, float duration);

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
    RiderLayer _riders;
    float _delay = 0;  // seconds until the belt's next movement starts
};
