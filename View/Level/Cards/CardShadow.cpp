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

// Returns the vertical scale of the shadow. In waste and stock, the shadows of all cards together would look like a black edge. So in a
// pile only the lowest card has a shadow. In a row, only the first and the last card have a full shadow; the others only cast one onto the
// next card.
float CardShadow::VisibleHeight() const {
    if (_card->Data && _card->Data->InTable())
        return 1;

    auto& card = _card->Object();
    auto holder = card.Parent();
    int index = card.SiblingIndex();
    if (index > 0) {
        auto below = holder->Child(index - 1);
        bool isOnPile =
            below->IsActive() && (below->LocalPosition() - card.LocalPosition()).Length() < 0.5f && below->Find<CardViewRenderer>();
        if (isOnPile)
            return 0;
    }
    if (!holder->Find<RowLayout>())  // a pile
        return 1;

    auto isCard = [&](int child) { return holder->Child(child)->IsActiveSelf() && holder->Child(child)->Find<CardViewRenderer>(); };
    int lastCard = holder->ChildCount() - 1;
    while (lastCard > index && !isCard(lastCard))  // skips empty slots
        --lastCard;
    bool isAtEnd = index == 0 || index == lastCard;
    return isAtEnd ? 1 : card.Size().y / Object().Size().y - 0.03f;
}
