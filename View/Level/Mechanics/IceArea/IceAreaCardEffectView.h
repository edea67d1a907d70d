#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

class IceAreaViewRenderer;

// Where a sheet of ice is hit. The sheet itself is drawn for all its cards together.
class IceAreaCardEffectView final : public CoverCardEffectView {
public:
    TemplateRef freezeDestroyVfx;  // splinters

    void OnPlay() override;
    void OnUndo(BaseUndoAction& undo) override;

private:
    void UpdateImage() override {}
    Ref<IceAreaViewRenderer> FindArea() const;
};
