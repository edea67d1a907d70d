#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class IceAreaViewRenderer;

// Shows a hit on a sheet of ice, at the card that was hit. IceAreaViewRenderer draws the sheet itself, for all its cards together.
class IceAreaCardEffectView final : public CoverCardEffectView {
public:
    TemplateRef freezeDestroyVfx;  // flying splinters

    void OnPlay() override;
    void OnUndo(BaseUndoAction& undo) override;

private:
    void UpdateImage() override {}
    Ref<IceAreaViewRenderer> FindArea() const;
};
