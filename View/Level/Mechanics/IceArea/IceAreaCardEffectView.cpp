/*
 * Plays splinters at the card that was hit and passes the hit on to the view of the whole sheet of
 * ice.
 */
#include "View/Level/Mechanics/IceArea/IceAreaCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaCardEffect.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/IceArea/IceAreaViewRenderer.h"

COMPONENT(IceAreaCardEffectView, CoverCardEffectView, freezeDestroyVfx)

Ref<IceAreaViewRenderer> IceAreaCardEffectView::FindArea() const {
    return CardViewRenderer->ViewController->FindView<IceAreaViewRenderer>(static_cast<IceAreaCardEffect&>(*CardEffect).Owner);
}

void IceAreaCardEffectView::OnPlay() {
    CardViewRenderer->ViewController->PlayBurst(freezeDestroyVfx, *CardViewRenderer, {0.5f, 0.5f});
    if (auto area = FindArea())
        area->BreakLayer();
}

void IceAreaCardEffectView::OnUndo(BaseUndoAction&) {
    // BreakLayer() steps down from the layers shown so far; after an undo, the sheet takes the
    // count from its data instead.
    if (auto area = FindArea())
        area->UpdateView();
}
