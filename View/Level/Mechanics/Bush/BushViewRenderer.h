#pragma once

#include "GameMechanics/Mechanics/Bush/BushElement.h"
#include "View/Level/TableViewRenderer.h"

// A hedge that covers some cards, with others on it.
class BushViewRenderer final : public ElementViewRenderer<BushElement> {
public:
    void Initialize() override { Object().SetSize(Data->SettingsInfo.Size); }
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;

    void Shake();  // afterwards the hedge disappears if it has no cards left

private:
    std::optional<bool> _isShown;
};
