#pragma once

#include "GameMechanics/Mechanics/Bush/BushElement.h"
#include "View/Level/TableViewRenderer.h"

// View of a bush: a hedge that covers some cards, while others lie on it.
class BushViewRenderer final : public ElementViewRenderer<BushElement> {
public:
    void Initialize() override { Object().SetSize(Data->SettingsInfo.Size); }
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;

    void Shake();

private:
    std::optional<bool> _wasOnTable;  // empty before the first call of UpdateView()
};
