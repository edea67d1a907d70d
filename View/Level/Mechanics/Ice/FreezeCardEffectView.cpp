#include "View/Level/Mechanics/Ice/FreezeCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "View/Level/LevelViewController.h"

COMPONENT(FreezeCardEffectView, CoverCardEffectView, freezeVfx)

void FreezeCardEffectView::UpdateImage() {
    int layers = static_cast<CoverCardEffect&>(*CardEffect).LayerCount;
    if (layers > 0)  // the last layer fades as it was
        freezeImage->SetSprite(Compose("freeze_effect_", layers));
}

void FreezeCardEffectView::OnPlay() {
    CoverCardEffectView::OnPlay();
    CardViewRenderer->ViewController->PlayBurst(freezeVfx, *CardViewRenderer, {0.5f, 0.25f});
}
