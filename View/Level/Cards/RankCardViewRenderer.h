#pragma once

#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// Base class for cards that show one or two ranks. The card shakes when it has turned face up on the table.
class RankCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> cardFront, mainNumberImage;

    void Initialize() override;
    void TriggerDataRefresh() override { SetProperImages(); }

    virtual void SetProperImages() = 0;  // shows the current rank; does nothing if the card has no rank
    // Replace the ranks with question marks. By default, a card does nothing and keeps showing its rank.
    virtual void SetQuestionMark(CardColor color) {}
    virtual void AnimateToQuestionMark(float delay) {}
    virtual void ToggleNumberAndSuitIconVisibility(bool visible) {}

protected:
    void OnTurnedFaceUp() override;
    CardWithRank* RankedCard() const;  // null if the card has no rank
    void HideRank();  // shows question marks, unless the card has left the table meanwhile
};
