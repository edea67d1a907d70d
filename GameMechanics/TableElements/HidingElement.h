#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUserAction.h"

// An element that hides cards, now these and now those: a lid that slides, a belt that reaches beyond the table.
class HidingElement : public TableElement {
public:
    HidingElement(SolitaireEngine& engine, TableElementSettings& settings, CardEffectType hides)
        : TableElement(engine, settings),
          _hides(CardEffectSettings::CreateDefaultSettings(hides)) {}

    virtual bool IsHiding(const Card& card) const = 0;  // one of its own that is in the table
    bool IgnoreForWinCondition() const override { return true; }  // its cards count for themselves

    // It keeps those that leave: an undo may bring them back, and by then their place may have moved out of it, or into it. So an
    // undo takes away only what had come since.
    void OnCardSpawned(Card& card, BaseUserAction& owner) final {
        if (!owner.AsUndoAction())
            AddCard(card);
    }
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) final {
        if (owner.AsUndoAction())
            ForgetCard(card);
    }

protected:
    virtual void AddCard(Card& card) = 0;  // if it is one of its own, or takes the place of one
    virtual void ForgetCard(Card& card) = 0;
    // From now on it may hide the card. The effect stays when the card leaves the table: it may come back.
    template <class Effect>
    void Watch(Card& card) {
        if (!card.GetEffect(_hides.EffectType))
            card.AddEffect(&Controller.Make<Effect>(_hides, card, *this));
    }

private:
    CardEffectSettings _hides;
};

// Lies on each card that the element may hide, and asks it. Boosters reach the card all the same.
class HiddenByElementEffect : public HiddenEffect {
public:
    HiddenByElementEffect(CardEffectSettings& settings, Card& card, const HidingElement& element)
        : HiddenEffect(settings, card),
          _element(element) {}

    bool IsActive() const override { return HiddenEffect::IsActive() && _element.IsHiding(*MyCard); }
    bool IsBlockingCardAction() const override { return HiddenEffect::IsBlockingCardAction() && _element.IsHiding(*MyCard); }
    // A lid is drawn itself. What a belt has out of reach is seen all the same.
    bool HasVisual() const override { return EffectType() == CardEffectType::DirectionalScrollHiddenEffect; }
    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }

private:
    const HidingElement& _element;
};
