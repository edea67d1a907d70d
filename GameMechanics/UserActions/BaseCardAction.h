#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// A move that belongs to one card.
class BaseCardAction : public BaseUserAction {
public:
    explicit BaseCardAction(Card& baseCard) : BaseCard(baseCard) {}

    Card& BaseCard;
    ::PlaceCardTarget PlaceCardTarget = ::PlaceCardTarget::Pile;

    BaseCardAction* AsCardAction() final { return this; }
    bool HasUndo() const override { return true; }
    bool NotifiesViews() const override { return !IsChildAction() || Forced; }
    float SecondsCardStaysVisible(const Card& card) const override { return &card == &BaseCard ? 0.6f : 0; }

    virtual bool CanPlay(SolitaireEngine& engine) const = 0;
    virtual bool Success() const = 0;
    virtual bool ImpactCardMastery() const { return true; }
};
