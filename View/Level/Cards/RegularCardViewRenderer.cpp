/*
 * Draws a card's rank and suit on three images, or question marks in their place. ShowRank() and
 * SetQuestionMark() set the number image themselves and leave both suit images to ShowSuit(), so
 * the three change together. AnimateToQuestionMark() only times the change and calls the inherited
 * HideRank() while the images are invisible.
 */
#include "View/Level/Cards/RegularCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Settings/VisualSettings.h"

COMPONENT(RegularCardViewRenderer, RankCardViewRenderer, suitImage, smallSuitImage)

void RegularCardViewRenderer::ShowSuit(std::string_view sprite) {
    suitImage->SetSprite(sprite);
    smallSuitImage->SetSprite(sprite);
}

Ref<RegularCardViewRenderer> RegularCardViewRenderer::Make(Ref<SceneObject> holder) {
    auto card = SceneObject::FromTemplate("Cards/RegularCardViewRenderer", holder)->Get<RegularCardViewRenderer>();
    card->Initialize();
    card->DisableEventTrigger();
    return card;
}

void RegularCardViewRenderer::ShowRank(const CardRankInfo& rank) {
    mainNumberImage->SetSprite(VisualSettings::GetCardNumberName(rank));
    ShowSuit(VisualSettings::GetSuitImageName(rank.CardSuit));
}

void RegularCardViewRenderer::SetProperImages() {
    // Without a ranked card, the images keep what they show.
    if (auto* card = RankedCard())
        ShowRank(card->RankInfo);
}

void RegularCardViewRenderer::SetQuestionMark(CardColor color) {
    auto* sprite = color == CardColor::Red ? "num_question_mark_red" : "num_question_mark_black";
    mainNumberImage->SetSprite(sprite);
    ShowSuit(sprite);
}

void RegularCardViewRenderer::ToggleNumberAndSuitIconVisibility(bool visible) {
    for (auto& image : {mainNumberImage, suitImage, smallSuitImage})
        image->Object().SetActive(visible);
}

// The rank is wiped away and the suit fades out. Then both come back as question marks.
void RegularCardViewRenderer::AnimateToQuestionMark(float delay) {
    // Older tweens would work against the new ones on the same images.
    for (auto& image : {mainNumberImage, suitImage, smallSuitImage})
        Tween::KillAll(*image);
    TweenExtensions::DoFill(mainNumberImage, 0, 0.4f).Delay(delay);
    TweenExtensions::DOSafeFade(smallSuitImage, 0, 0.4f).Delay(delay);

    auto showImages = [this] {
        TweenExtensions::DoFill(mainNumberImage, 1, 0.2f);
        TweenExtensions::DOSafeFade(smallSuitImage, 1, 0.2f);
    };
    // Sets the pace for all three images. With a delay of 1, they are gone at 1.4 seconds,
    // HideRank() is called, and they are back at 1.6. The fade of 0.4 must match the two tweens
    // above, or the number would change in view.
    auto suit = Tween::Sequence().On(*suitImage);
    suit.AppendInterval(delay);
    suit.Append(TweenExtensions::DOSafeFade(suitImage, 0, 0.4f));
    suit.AppendCallback({*this, &RegularCardViewRenderer::HideRank});
    suit.AppendCallback({*this, showImages});
    suit.Append(TweenExtensions::DOSafeFade(suitImage, 1, 0.2f));
}
