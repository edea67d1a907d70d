#include "View/Level/Mechanics/DoubleCard/DoubleCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(DoubleCardViewRenderer, TwoRankCardViewRenderer, suitImage, smallMainRank, smallOtherRank)

void DoubleCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    if (!card)
        return;
    auto ranks = card->GetFullCardRankInfo();
    for (auto& image : {mainNumberImage, smallMainRank})
        image->SetSprite(VisualSettings::GetCardNumberName(ranks.Main));
    for (auto& image : {otherRankImage, smallOtherRank})
        image->SetSprite(VisualSettings::GetCardNumberName(ranks.Secondary));
    suitImage->SetSprite(VisualSettings::GetSuitImageName(ranks.Main.CardSuit));
}

void DoubleCardViewRenderer::ToggleNumberAndSuitIconVisibility(bool visible) {
    for (auto& image : images)
        image->Object().SetActive(visible);
}

void DoubleCardViewRenderer::SetSmallRanksImageActive(bool active) {
    smallMainRank->Object().SetActive(active);
    smallOtherRank->Object().SetActive(active);
}
