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
          _hidingEffectSettings(CardEffectSettings::CreateDefaultSettings(hides)) {}

    virtual bool IsHiding(const Card& card) const = 0;  // only call it for the element's own cards that are in the table
    bool IgnoreForWinCondition() const override { return true; }  // only its cards have to be played

    // A card that leaves the table stays in the list of this element, because an undo may bring the card back. By then the card's
    // position may have changed, so the position couldn't tell whether the card belongs to this element. Only an undo that removes a
    // new card also removes it from the list.
    void OnCardSpawned(Card& card, BaseUserAction& owner) final {
        if (!owner.AsUndoAction())
            AddCard(card);
    }
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) final {
        if (owner.AsUndoAction())
            RemoveCard(card);
    }

protected:
    virtual void AddCard(Card& card) = 0;  // adds the card if it belongs to this element, for example because it replaces one of its cards
    virtual void RemoveCard(Card& card) = 0;
    // Lets this element hide the card from now on. The effect stays when the card leaves the table, because the card may come back.
    template <class Effect>
    void AddHidingEffect(Card& card) {
        if (!card.GetEffect(_hidingEffectSettings.EffectType))
            card.AddEffect(&Controller.Make<Effect>(_hidingEffectSettings, card, *this));
    }

private:
    CardEffectSettings _hidingEffectSettings;
};

// The effect on each card that a HidingElement can hide. Asks the element whether the card is hidden now. Boosters can
// take the card nevertheless.
class HiddenByElementEffect : public HiddenEffect {
public:
    HiddenByElementEffect(CardEffectSettings& settings, Card& card, const HidingElement& element)
        : HiddenEffect(settings, card),
          _element(element) {}

    bool IsActive() const override { return HiddenEffect::IsActive() && _element.IsHiding(*MyCard); }
    bool IsBlockingCardAction() const override { return HiddenEffect::IsBlockingCardAction() && _element.IsHiding(*MyCard); }
    // Only the effect of a belt has a view, because the player still sees cards on the belt that can't be reached. A lid needs none,
    // because the lid itself is drawn.
    bool HasVisual() const override { return EffectType() == CardEffectType::DirectionalScrollHiddenEffect; }
    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }

private:
    const HidingElement& _element;
};
