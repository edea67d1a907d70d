/*
 * Puts the card's rank on both number images and picks the face by the card's colour; without a
 * ranked card, all three sprites stay as they are.
 */
#include "View/Level/Mechanics/StrictlyColor/StrictlyColorCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

COMPONENT(StrictlyColorCardViewRenderer, RankCardViewRenderer, smallNumberImg)

void StrictlyColorCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    if (!card)
        return;
    for (auto& image : {mainNumberImage, smallNumberImg})
        image->SetSprite(VisualSettings::GetCardNumberName(card->RankInfo));
    // Red is the only colour tested for, so any other value gets the black face.
    cardFront->SetSprite(*card->GetCardColor() == CardColor::Red ? "face_strictly_red" : "face_strictly_black");
}

void StrictlyColorCardViewRenderer::ToggleNumberAndSuitIconVisibility(bool visible) {
    mainNumberImage->Object().SetActive(visible);
    smallNumberImg->Object().SetActive(visible);
}
