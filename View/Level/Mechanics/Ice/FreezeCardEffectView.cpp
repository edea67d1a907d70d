/*
 * Shows ice on a card with a sprite picked by the number of layers left, and adds a burst of
 * splinters to what the base class does when the effect is played.
 */
#include "View/Level/Mechanics/Ice/FreezeCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(FreezeCardEffectView, CoverCardEffectView, freezeVfx)

// Draws the ice below all other effects of the card.
void FreezeCardEffectView::OnAttached() {
    for (auto& [type, other] : CardViewRenderer->MyEffects) {
        // Sibling indices can only be compared under the same parent. Ice at index 4 with others
        // at 2 and 3 ends up at 2, which pushes those to 3 and 4.
        bool hasSameParent = other && other != this && other->Object().Parent() == Object().Parent();
        if (hasSameParent)
            Object().SetSiblingIndex(std::min(Object().SiblingIndex(), other->Object().SiblingIndex()));
    }
}

void FreezeCardEffectView::UpdateImage() {
    int layers = static_cast<CoverCardEffect&>(*CardEffect).LayerCount;
    if (layers > 0)  // the last layer fades out without changing its sprite
        freezeImage->SetSprite(Compose("freeze_effect_", layers));
}

void FreezeCardEffectView::OnPlay() {
    CoverCardEffectView::OnPlay();
    CardViewRenderer->ViewController->PlayBurst(freezeVfx, *CardViewRenderer, {0.5f, 0.25f});
}
