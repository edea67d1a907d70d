#pragma once

#include "GameMechanics/TableElements/TableElement.h"

enum class CardEffectType : int32_t;
class BaseCardEffect;

// Lies over cards until everything has arrived that it collects from others. An element that asks for nothing goes as soon as
// the level begins.
class CollectingElement : public TableElement {
public:
    using TableElement::TableElement;

    int Amount() const { return _amount; }  // has arrived
    int TotalAmount() const { return _totalAmount; }
    bool IsFull() const { return _amount >= _totalAmount; }
    virtual bool IsMine(const BaseCardEffect& ingredient) const = 0;

    // One more arrives, or any of them is taken back: what arrives late may outlast what came before it. They answer which
    // elements lie free now that it has gone, or are covered again.
    List<int32_t> Take();
    List<int32_t> GiveBack();

    std::string Describe() const override;
    void OnInitialized() override;

protected:
    // Puts what it collects onto so many cards, or onto as many as there are: any that can be played, but none below an element
    // that collects, which may wait for this one, and none with one of these effects.
    void PlaceMyCardEffects(int numEffects, const List<CardEffectType, 16>& ignoreEffects);
    virtual BaseCardEffect& CreateIngredientCardEffect(Card& card) = 0;

    int _totalAmount = 0;

private:
    int _amount = 0;
    List<int32_t> _freed;  // since it has gone
};
