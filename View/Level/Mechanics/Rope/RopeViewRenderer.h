#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Mechanics/Rope/RopeElement.h"
#include "View/Level/TableViewRenderer.h"

// View of a rope: a piece of yarn between two cards, with a sewing button on each of them. It follows the cards when they move.
class RopeViewRenderer final : public ElementViewRenderer<RopeElement> {
public:
    Ref<CanvasGroup> rope;
    Ref<SceneObject> ribbon;
    std::vector<Ref<AtlasImage>> pointRenderers;  // in the order of the rope's points

    void Initialize() override {}
    void UpdateView() override;
    void PrepareForOpening() override;
    void OnFinishedOpening() override;
    Ref<SceneObject> HintTarget() const override;  // one of the two cards
    std::optional<Rect> VisibleRect() const override { return std::nullopt; }  // the two cards take up more space than the rope

private:
    void OnLateUpdate() override { UpdatePosition(); }
    void UpdatePosition();
    void Show(bool isShown, float duration);

    std::optional<bool> _isShown;  // the state that the view shows, or that a running animation leads to
};
