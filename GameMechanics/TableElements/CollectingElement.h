#pragma once

#include "GameMechanics/CardEffects/EffectGiver.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseCardEffect;

// A table element that covers cards until it has collected everything that it asks for, for example the fruit on other cards. If it asks
// for nothing, it leaves the table when the level starts.
class CollectingElement : public TableElement {
public:
    using TableElement::TableElement;

    int Amount() const { return _amount; }  // collected so far
    int TotalAmount() const { return _totalAmount; }
    bool IsFull() const { return _amount >= _totalAmount; }
    virtual bool IsMine(const BaseCardEffect& ingredient) const = 0;

    // AddItem() adds an item; RemoveItem() undoes that, though not always for the newest item. When the last item arrives, the element
    // leaves the table. AddItem() returns the ids of the elements that are no longer covered, RemoveItem() those that are covered again.
    List<int32_t> AddItem();
    List<int32_t> RemoveItem();

    std::string Describe() const override;
    void OnInitialized() override;

protected:
    // Puts numEffects items for this element onto random cards, or fewer if there aren't enough cards. Leaves out cards that
    // have an effect which hinders this mechanic. Also leaves out cards below any collecting element, because the card and the element
    // could wait for each other.
    void PlaceMyCardEffects(int numEffects, EffectGiver giver);
    virtual BaseCardEffect& CreateIngredientCardEffect(Card& card) = 0;

    int _totalAmount = 0;

private:
    int _amount = 0;
    List<int32_t> _freed;  // ids of the elements that it had covered
};
