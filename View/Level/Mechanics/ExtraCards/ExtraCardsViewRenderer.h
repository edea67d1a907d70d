#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/Cards/CardViewRenderer.h"

// View of a bundle of extra cards, with the number of these cards.
class ExtraCardsViewRenderer : public CardViewRenderer {
public:
    Ref<Label> extraCardsLabel;
    Ref<AtlasImage> background;

    void Initialize() override;
    void UpdateView() override;
    void TurnFaceUp(float duration, float delay) override;
    void TurnFaceUpInstant() override { ShowEffectsOnFaceUp(false); }
    void StopMoving() override;
};
