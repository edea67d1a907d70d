/*
 * Dresses a pair card in the sprites that match its data: the front of a cactus depends on its
 * level, while a watering can has a single picture.
 */
#include "View/Level/Mechanics/PairCard/PairCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/PairCard/PairCard.h"
#include "Utility/Log.h"

COMPONENT(PairCardViewRenderer, TwoSidedCardViewRenderer, pairCardBg, pairCardFront)

void PairCardViewRenderer::Initialize() {
    TriggerDataRefresh();
    faceHolder->SetActive(false);
    PopulateEffects();
}

void PairCardViewRenderer::TriggerDataRefresh() {
    if (!Data)
        return;
    // The cast is unchecked, so this view may only be given data that is a PairCard.
    auto& card = static_cast<PairCard&>(*Data);
    bool isCactus = card.PairCardType() == PairCardType::Cactus;
    pairCardBg->SetSprite(isCactus ? "paircard_cactus_bg" : "paircard_waterpot_bg");
    // Level 2, for example, gives "paircard_cactus_2", so a new level needs a sprite named this
    // way.
    pairCardFront->SetSprite(isCactus ? Compose("paircard_cactus_", card.Level) : "paircard_waterpot");
}

void PairCardViewRenderer::AnimateImageScale() { TweenExtensions::DOFullScale(pairCardFront->Object(), {1.1f, 1.1f, 1.1f}, 0.2f, 0.1f); }
