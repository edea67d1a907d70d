#pragma once

#include "Engine/Scene/Graphic.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"
#include "View/Level/TableViewRenderer.h"

// View of blinds in front of a group of cards, with the number of moves until they open or close.
class WindowBlindsViewRenderer final : public ElementViewRenderer<WindowBlinds> {
public:
    Ref<SceneObject> fall;  // its height is how far the blinds are let down
    Ref<Graphic> slats;
    Ref<SceneObject> cord;
    Ref<Label> counterLabel;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnShownBoosterInfo() override;
    void OnHideBoosterInfo() override;

private:
    struct State {
        bool isOpen = true, isShown = false;
    };

    void MoveSlats(bool isOpen, float duration, float delay);
    void SwingCord(float delay);

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
    float _secondsToWait = 0;  // seconds until no card behind the blinds is leaving any more
    // The time when `_secondsToWait` is over. Needed after the player has chosen a card for a booster, because the blinds stay open during
    // the choice.
    double _waitEndTime = 0;
    bool _isChoosingTarget = false;
};
