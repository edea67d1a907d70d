#include "View/Level/Cards/TwoRankCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(TwoRankCardViewRenderer, RankCardViewRenderer, otherRankImage, images)

void TwoRankCardViewRenderer::SetQuestionMark(CardColor color) {
    for (auto& image : images)
        image->SetSprite(color == CardColor::Red ? "num_question_mark_red" : "num_question_mark_black");
}

void TwoRankCardViewRenderer::AnimateRankChanges(float delay) {
    ChangeRank(delay, 2, images, {*this, &TwoRankCardViewRenderer::SetProperImages});
}

void TwoRankCardViewRenderer::AnimateToQuestionMark(float delay) {
    ChangeRank(delay, 2, images, {*this, [this] {
                                      if (auto* card = RankedCard())
                                          SetQuestionMark(card->GetCardColor().value_or(CardColor::Mixed));
                                  }});
}
