/*
 * Draws the card's rank on two number images and switches both on or off together; the face sprite
 * is left alone, because neither suit nor colour is read here.
 */
#include "View/Level/Mechanics/Suitless/SuitlessCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(SuitlessCardViewRenderer, RankCardViewRenderer, smallNumberImg)

void SuitlessCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    if (!card)
        return;
    for (auto& image : {mainNumberImage, smallNumberImg})
        image->SetSprite(VisualSettings::GetCardNumberName(card->RankInfo));
}

void SuitlessCardViewRenderer::ToggleNumberAndSuitIconVisibility(bool visible) {
    mainNumberImage->Object().SetActive(visible);
    smallNumberImg->Object().SetActive(visible);
}
