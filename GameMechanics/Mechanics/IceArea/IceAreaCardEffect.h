#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaElement.h"

// Connects a sheet of ice (IceAreaElement) with one of the cards below it. The top card of the waste pile removes a layer of the ice if
// the covered card could be played onto the top card.
class IceAreaCardEffect final : public CoverCardEffect {
public:
    IceAreaCardEffect(CardEffectSettings& settings, Card& card, IceAreaElement& owner);

    IceAreaElement& Owner;

    bool CanPlayOnCard(Card& card) override;
    const TableElement* SharedCover() const override { return &Owner; }
    void OnPlay() override { Owner.SetLayers(LayerCount - 1); }
    void OnUndo() override { Owner.SetLayers(LayerCount + 1); }
};
