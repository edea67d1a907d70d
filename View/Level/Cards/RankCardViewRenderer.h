#pragma once

#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A card that shows a rank, or two. It shakes when it is turned up on the table.
class RankCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> cardFront, mainNumberImage;

    void Initialize() override;
    void TriggerDataRefresh() override { SetProperImages(); }

    virtual void SetProperImages() = 0;  // as the card is now; nothing while it has no rank
    // Kinds without a suit keep their face when their rank is hidden.
    virtual void SetQuestionMark(CardColor color) {}
    virtual void AnimateToQuestionMark(float delay) {}
    virtual void ToggleNumberAndSuitIconVisibility(bool visible) {}

protected:
    void OnTurnedFaceUp() override;
    CardWithRank* RankedCard() const;  // none while it has no rank
    void HideRank();                   // unless the card has left the table again meanwhile
};
