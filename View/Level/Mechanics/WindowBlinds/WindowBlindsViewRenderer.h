#pragma once

#include "Engine/Scene/Graphic.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"
#include "View/Level/TableViewRenderer.h"

// Blinds in front of a group of cards, with the number of moves until they open or close.
class WindowBlindsViewRenderer final : public ElementViewRenderer<WindowBlinds> {
public:
    Ref<SceneObject> fall;  // its height is how far the blinds are down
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
    struct Look {
        bool isOpen = true, isShown = false;
    };

    void MoveSlats(bool isOpen, float duration, float delay);
    void SwingCord(float delay);

    std::optional<Look> _look;  // what it shows, or is changing to
    float _wait = 0;  // seconds until the running move has taken its cards away from behind the blinds
    // The time when that will be the case. Needed after the player has chosen a card for a booster, because the blinds are open until then.
    double _coversFreeAt = 0;
    bool _isAiming = false;
};
