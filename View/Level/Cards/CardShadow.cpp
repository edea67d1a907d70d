#include "View/Level/Cards/CardShadow.h"

#include "Engine/Layout/RowLayout.h"
#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardViewRenderer.h"

COMPONENT(CardShadow, Component)

void CardShadow::OnLayout() {
    if (!_card)
        _card = Object().FindInAncestors<CardViewRenderer>();
    Vector3 scale{_card->VisibleWidth(), VisibleHeight(), 1};
    if (scale != Object().LocalScale())
        Object().SetLocalScale(scale);
}

// Returns whether another card lies at the same place below this one, as in a pile.
static bool LiesOnAnotherCard(const SceneObject& card) {
    int index = card.SiblingIndex();
    if (index <= 0)
        return false;

    auto below = card.Parent()->Child(index - 1);
    float distance = (below->LocalPosition() - card.LocalPosition()).Length();
    return below->IsActive() && distance < 0.5f && below->Find<CardViewRenderer>();
}

// Returns whether the card is the first or the last one in the row of the stock. Empty slots that aren't in use lie behind the last card.
static bool IsAtEndOfRow(const SceneObject& card) {
    int index = card.SiblingIndex();
    if (index == 0)
        return true;

    auto row = card.Parent();
    for (int i = index + 1; i < row->ChildCount(); ++i) {
        bool isCard = row->Child(i)->IsActiveSelf() && row->Child(i)->Find<CardViewRenderer>();  // otherwise an empty slot
        if (isCard)
            return false;
    }
    return true;
}

// Returns the vertical scale of a card's shadow. On the table, each card has a full shadow. In the stock, where the cards lie in a row, and
// in the waste pile, the shadows of all cards together would look like a black edge. So most cards there have a smaller shadow or none.
float CardShadow::VisibleHeight() const {
    bool isOnTable = _card->Data && _card->Data->InTable();
    if (isOnTable)
        return 1;

    auto& card = _card->Object();
    if (LiesOnAnotherCard(card))
        return 0;
    bool isInRow = static_cast<bool>(card.Parent()->Find<RowLayout>());
    if (!isInRow || IsAtEndOfRow(card))
        return 1;

    // Makes the shadow a little shorter than the card. So it can't be seen above or below the card, but only beside it, on the next card.
    float scaleToCardHeight = card.Size().y / Object().Size().y;
    return scaleToCardHeight - 0.03f;
}
