#include "View/Level/Mechanics/Scarf/ScarfCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/RankCardViewRenderer.h"

COMPONENT(ScarfCardEffectView, BaseCardEffectView)

void ScarfCardEffectView::UpdateView() {
    bool isHidden = CardEffect->MyCard->InTable(), isFirst = std::exchange(_isFirst, false);
    if (!isFirst && isHidden == Object().IsActiveSelf())
        return;
    Object().SetActive(isHidden);
    auto* face = dynamic_cast<RankCardViewRenderer*>(CardViewRenderer.Find());
    auto* card = CardEffect->MyCard->AsRanked();
    if (!face || !card)
        return;
    if (!isHidden)
        face->SetProperImages();  // at once, because the player needs the rank to choose the next card
    else if (isFirst)
        face->SetQuestionMark(card->GetCardColor().value_or(CardColor::Red));
    else
        face->AnimateToQuestionMark(0);
}
