/*
 * Draws both ranks of a double card, each as a large and a small image with the same sprite, and
 * the suit they share.
 */
#include "View/Level/Mechanics/DoubleCard/DoubleCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(DoubleCardViewRenderer, TwoRankCardViewRenderer, suitImage, smallMainRank, smallOtherRank)

static void ShowRank(CardRankInfo rank, Ref<AtlasImage> largeImage, Ref<AtlasImage> smallImage) {
    constexpr float Scale = 0.87f, TenScale = 0.78f;  // a ten is wider than half of the card
    for (auto& image : {largeImage, smallImage})
        image->SetSprite(VisualSettings::GetCardNumberName(rank));
    // Set on every call because the rank can change: going from 10 to 9 brings the scale back from
    // 0.78 to 0.87. The small image keeps its scale.
    largeImage->Object().SetLocalScale(rank.Rank == 10 ? TenScale : Scale);
}

// The two halves have different ranks, but the same suit.
void DoubleCardViewRenderer::SetProperImages() {
    auto* card = RankedCard();
    // Without a ranked card, the images stay as they are.
    if (!card)
        return;
    auto ranks = card->GetFullCardRankInfo();
    ShowRank(ranks.Main, mainNumberImage, smallMainRank);
    ShowRank(ranks.Secondary, otherRankImage, smallOtherRank);
    suitImage->SetSprite(VisualSettings::GetSuitImageName(ranks.Main.CardSuit));
}

void DoubleCardViewRenderer::ToggleNumberAndSuitIconVisibility(bool visible) {
    for (auto& image : images)
        image->Object().SetActive(visible);
}

// Does nothing for other kinds of cards, so callers needn't check the type. SetProperImages()
// doesn't activate the image again.
void DoubleCardViewRenderer::HideSmallMainRank(CardViewRenderer& card) {
    if (auto* doubleCard = dynamic_cast<DoubleCardViewRenderer*>(&card))
        doubleCard->smallMainRank->Object().SetActive(false);
}
