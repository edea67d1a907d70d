#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaElement.h"

// Connects a sheet of ice with one of the cards below it. A card of the waste breaks the ice if the covered
// card could be played onto that one.
class IceAreaCardEffect final : public CoverCardEffect {
public:
    IceAreaCardEffect(CardEffectSettings& settings, Card& card, IceAreaElement& owner);

    IceAreaElement& Owner;

    bool CanPlayOnCard(Card& card) override;
    const TableElement* SharedCover() const override { return &Owner; }
    void OnPlay() override { Owner.SetLayers(LayerCount - 1); }
    void OnUndo() override { Owner.SetLayers(LayerCount + 1); }
};
