#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// A table element that hides some of its cards, and not always the same ones: a sliding lid, or a belt that extends beyond the table.
class HidingElement : public TableElement {
public:
    HidingElement(SolitaireEngine& engine, TableElementSettings& settings, CardEffectType hides)
        : TableElement(engine, settings),
          _hides(CardEffectSettings::CreateDefaultSettings(hides)) {}

    virtual bool IsHiding(const Card& card) const = 0;  // only for its own cards in the table
    bool IgnoreForWinCondition() const override { return true; }  // only its cards have to be played

    // A card that leaves the table stays in the list of this element, because an undo may bring it back. By then its position may have
    // changed and couldn't tell whether it belongs here. Only an undo that removes a new card also removes it from the list.
    void OnCardSpawned(Card& card, BaseUserAction& owner) final {
        if (!owner.AsUndoAction())
            AddCard(card);
    }
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) final {
        if (owner.AsUndoAction())
            ForgetCard(card);
    }

protected:
    virtual void AddCard(Card& card) = 0;  // if it lies here or replaces one of the element's cards
    virtual void ForgetCard(Card& card) = 0;
    // Lets this element hide the card from now on. The effect stays when the card leaves the table, because the card may come back.
    template <class Effect>
    void Watch(Card& card) {
        if (!card.GetEffect(_hides.EffectType))
            card.AddEffect(&Controller.Make<Effect>(_hides, card, *this));
    }

private:
    CardEffectSettings _hides;
};

// Lies on each card that a HidingElement can hide, and asks the element whether it does so now. Boosters can take the card all the same.
class HiddenByElementEffect : public HiddenEffect {
public:
    HiddenByElementEffect(CardEffectSettings& settings, Card& card, const HidingElement& element)
        : HiddenEffect(settings, card),
          _element(element) {}

    bool IsActive() const override { return HiddenEffect::IsActive() && _element.IsHiding(*MyCard); }
    bool IsBlockingCardAction() const override { return HiddenEffect::IsBlockingCardAction() && _element.IsHiding(*MyCard); }
    // A lid is drawn itself. Only the effect of a belt has a view, because cards out of its reach stay visible.
    bool HasVisual() const override { return EffectType() == CardEffectType::DirectionalScrollHiddenEffect; }
    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }

private:
    const HidingElement& _element;
};
