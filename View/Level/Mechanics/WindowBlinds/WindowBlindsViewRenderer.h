#pragma once

#include "Engine/Scene/Graphic.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlinds.h"
#include "View/Level/TableViewRenderer.h"

// Blinds over their cards, that let themselves down and roll up again, and the moves until they do.
class WindowBlindsViewRenderer final : public ElementViewRenderer<WindowBlinds> {
public:
    Ref<SceneObject> fall;  // as far as they are down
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

    std::optional<Look> _look;  // what it has or is changing to
    float _wait = 0;            // until the cards behind them are where the running move takes them
    double _coversFreeAt = 0;   // the same for a card picked for a booster: they are up for that, maybe for longer than it takes
    bool _isAiming = false;
};
