#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Mechanics/IceArea/IceAreaElement.h"

// What a sheet of ice is to one of its cards. It breaks on exactly those waste cards that the card could be played onto.
class IceAreaCardEffect final : public CoverCardEffect {
public:
    IceAreaCardEffect(CardEffectSettings& settings, Card& card, IceAreaElement& owner);

    IceAreaElement& Owner;

    bool CanPlayOnCard(Card& card) override;
    const TableElement* SharedCover() const override { return &Owner; }
    void OnPlay() override { Owner.SetLayers(LayerCount - 1); }
    void OnUndo() override { Owner.SetLayers(LayerCount + 1); }
};
