#include "View/Level/Mechanics/Scarf/ScarfCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/RankCardViewRenderer.h"

COMPONENT(ScarfCardEffectView, BaseCardEffectView)

// A question mark replaces the rank of the card, which only appears when the card leaves the table.
void ScarfCardEffectView::UpdateView() {
    bool hidesRank = CardEffect->MyCard->InTable();
    bool isFirstUpdate = _isFirstUpdate;
    _isFirstUpdate = false;
    if (!isFirstUpdate && hidesRank == Object().IsActiveSelf())
        return;

    Object().SetActive(hidesRank);
    auto* view = dynamic_cast<RankCardViewRenderer*>(CardViewRenderer.Find());
    auto* card = CardEffect->MyCard->AsRanked();
    if (!view || !card)
        return;
    if (!hidesRank)
        view->SetProperImages();  // at once, because the player needs the rank to choose the next card
    else if (isFirstUpdate)
        view->SetQuestionMark(card->GetCardColor().value_or(CardColor::Red));
    else
        view->AnimateToQuestionMark(0);
}
