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
        face->SetProperImages();  // before it lands: the next card has to fit it
    else if (isFirst)
        face->SetQuestionMark(card->GetCardColor().value_or(CardColor::Red));
    else
        face->AnimateToQuestionMark(0);
}
