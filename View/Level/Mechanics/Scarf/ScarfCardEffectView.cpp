#include "View/Level/Mechanics/Scarf/ScarfCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "View/Level/Cards/RankCardViewRenderer.h"

COMPONENT(ScarfCardEffectView, BaseCardEffectView)

void ScarfCardEffectView::UpdateView() {
    constexpr float Flight = 0.6f;  // the rank is told where the card lands
    bool isHidden = CardEffect->MyCard->InTable(), isFirst = std::exchange(_isFirst, false);
    if (!isFirst && isHidden == Object().IsActiveSelf())
        return;
    Object().SetActive(isHidden);
    auto* face = dynamic_cast<RankCardViewRenderer*>(CardViewRenderer.Find());
    auto* card = CardEffect->MyCard->AsRanked();
    if (!face || !card)
        return;
    if (!isFirst)
        isHidden ? face->AnimateToQuestionMark(0) : face->AnimateRankChanges(Flight);
    else if (isHidden)
        face->SetQuestionMark(card->GetCardColor().value_or(CardColor::Red));
}
