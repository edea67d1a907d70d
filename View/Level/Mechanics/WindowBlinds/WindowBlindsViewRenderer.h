#pragma once

#include "Engine/Scene/Graphic.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"
#include "View/Level/TableViewRenderer.h"

// View of blinds in front of a group of cards, with the number of moves until they open or close.
class WindowBlindsViewRenderer final : public ElementViewRenderer<WindowBlinds> {
public:
    Ref<SceneObject> fall;  // contains the slats and clips them; its height is how far the blinds are let down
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
    float _delayOfNextMovement = 0;  // in seconds: until then, a card behind the blinds may still be leaving
    // When the blinds may close after the player has chosen a card for a booster. They stay open during the choice.
    double _earliestClosingTime = 0;
    bool _isChoosingTarget = false;
};
