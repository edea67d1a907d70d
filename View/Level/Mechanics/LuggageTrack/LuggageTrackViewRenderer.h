#pragma once

#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrack.h"
#include "View/Level/RiderLayer.h"

// View of a luggage track: a belt that moves in a circle with its cards, and is only visible in a window. At each end of the window is a
// hood, where the cards appear and disappear.
class LuggageTrackViewRenderer final : public ElementViewRenderer<LuggageTrack> {
public:
    Ref<SceneObject> myPanelRect, strip;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    std::optional<Rect> VisibleRect() const override;
    void MoveToOriginalSiblingIndex() override;
    void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) override;

private:
    struct State {
        int steps;
        bool isShown;
    };

    void AddMasksToRiders();
    void Show(bool isShown);
    void Slide(bool isForwards);
    void SlideStrip(bool isForwards);
    bool IsRiding(const RiderLayer::Rider& rider) const;
    void ShowOnlyRidersInWindow(float fadeDuration);

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
    RiderLayer _riders;
    Ref<SceneObject> _hoods;
};
