#include "View/Level/Mechanics/PaintRoller/PaintRollerEffectsView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Mechanics/DoubleCard/DoubleCardViewRenderer.h"

COMPONENT(PaintRollerEffectsView, BaseCardEffectView, rollerImage, frameImage, endPosition)

void PaintRollerEffectsView::OnAttached() {
    _restingPosition = rollerImage->Object().LocalPosition();
    frameImage->SetAlpha(0);
    auto* card = CardEffect->MyCard->AsRanked();
    _shownRank = card ? card->RankInfo : CardRankInfo::None();
    DoubleCardViewRenderer::HideSmallMainRank(*CardViewRenderer);
}

// A paint roller on a card gives it a new rank with each move. Shows the new rank, and lets the roller roll over the card.
void PaintRollerEffectsView::UpdateView() {
    Object().SetActive(CardEffect->IsActive());
    auto* card = CardEffect->MyCard->AsRanked();
    if (!card || card->RankInfo == _shownRank)
        return;

    bool isRepainted = _shownRank && CardEffect->IsActive();
    _shownRank = card->RankInfo;
    CardViewRenderer->TriggerDataRefresh();
    if (isRepainted)
        Paint();
}

// The roller rolls across the card and back. Behind it, a frame of wet paint dries away.
void PaintRollerEffectsView::Paint() {
    Ref<SceneObject> roller = rollerImage->Object();
    Tween::KillAll(*roller);
    Tween::KillAll(*frameImage);
    frameImage->fillAmount = 1;
    frameImage->SetAlpha(1);
    AudioManager::Instance().PlaySfx("Level/paint_roller");

    auto rolling = Tween::Sequence().On(*roller);
    rolling.Append(Tween::LocalMove(roller, endPosition->LocalPosition(), 0.45f));
    rolling.Append(Tween::LocalMove(roller, _restingPosition, 0.45f));
    TweenExtensions::DoFill(frameImage, 0, 1);
    TweenExtensions::DOSafeFade(frameImage, 0, 0.8f);
}
