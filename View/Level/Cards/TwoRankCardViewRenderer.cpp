/*
 * Turns the entries of images into question marks of one colour, at once or through a separate
 * fade sequence for each image.
 */
#include "View/Level/Cards/TwoRankCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(TwoRankCardViewRenderer, RankCardViewRenderer, otherRankImage, images)

void TwoRankCardViewRenderer::SetQuestionMark(CardColor color) {
    for (auto& image : images)
        image->SetSprite(color == CardColor::Red ? "num_question_mark_red" : "num_question_mark_black");
}

// The ranks fade out, and question marks slowly fade in instead.
void TwoRankCardViewRenderer::AnimateToQuestionMark(float delay) {
    // Must be a reference: the address check below compares it with the element in the vector, and
    // a copy would never match.
    for (auto& image : images) {
        Tween::KillAll(*image);

        auto fade = Tween::Sequence().On(*image);
        fade.AppendInterval(delay);
        fade.Append(TweenExtensions::DOSafeFade(image, 0, 0.2f));
        bool isFirstImage = &image == &images.front();
        if (isFirstImage)  // one call changes all images
            fade.AppendCallback({*this, &TwoRankCardViewRenderer::HideRank});
        // With a delay of 1, this runs from 1.2 to 3.2 seconds.
        fade.Append(TweenExtensions::DOSafeFade(image, 1, 2));
    }
}
