#include "View/Level/Mechanics/Domino/DominoCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(DominoCardViewRenderer, TwoRankCardViewRenderer)

void DominoCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    if (!card)
        return;
    auto ranks = card->GetFullCardRankInfo();
    mainNumberImage->SetSprite(VisualSettings::GetCardNumberName(ranks.Main));
    otherRankImage->Object().SetActive(!ranks.Secondary.IsNone());
    if (ranks.Secondary)
        otherRankImage->SetSprite(VisualSettings::GetCardNumberName(ranks.Secondary));
}
