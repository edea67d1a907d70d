#pragma once

#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// The lid of a box slides to the other half, unless the box has gone meanwhile.
class SliderBoxAction final : public BaseUserAction {
public:
    explicit SliderBoxAction(SliderBox& box) : _sliderBox(box) {}

    bool HasUndo() const override { return _isMoved; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    SliderBox& _sliderBox;
    bool _isMoved = false;
};

class SliderBoxUndoAction final : public BaseUndoAction {
public:
    explicit SliderBoxUndoAction(SliderBox& box) : _sliderBox(box) {}

protected:
    void ExecuteLogic(SolitaireEngine&) override { _sliderBox.ChangeState(); }

private:
    SliderBox& _sliderBox;
};
