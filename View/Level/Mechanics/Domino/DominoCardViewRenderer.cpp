#include "View/Level/Mechanics/Domino/DominoCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(DominoCardViewRenderer, TwoRankCardViewRenderer)

// Shows the ranks of both halves. The second half is empty if the domino has come from the stock.
void DominoCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    if (!card)
        return;
    auto ranks = card->GetFullCardRankInfo();
    mainNumberImage->SetSprite(VisualSettings::GetCardNumberName(ranks.Main));
    bool hasSecondRank = !ranks.Secondary.IsNone();
    otherRankImage->Object().SetActive(hasSecondRank);
    if (hasSecondRank)
        otherRankImage->SetSprite(VisualSettings::GetCardNumberName(ranks.Secondary));
}
