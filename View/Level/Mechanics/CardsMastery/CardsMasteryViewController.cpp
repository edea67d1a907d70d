#include "View/Level/Mechanics/CardsMastery/CardsMasteryViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "View/CardsMastery/MultiplierCollectingAnimation.h"
#include "View/Level/LevelViewController.h"

COMPONENT(CardsMasteryViewController, LevelPart, flyingMultiplierCollection)

void CardsMasteryViewController::Initialize(LevelViewController& level) { _levelViewController = level; }

// During the Cards Mastery event, playing certain cards earns points. Shows the points that the last move has earned on a badge, which
// rises from the played card and fades out.
void CardsMasteryViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto& mastery = _levelViewController->SolitaireEngine().Rule<CardsMasteryLevelController>();
    if (action.IsChildAction() || mastery.LastClaimedPoints <= 0)
        return;
    int32_t points = mastery.LastClaimedPoints;
    mastery.LastClaimedPoints = 0;  // so that they are shown only once
    auto card = _levelViewController->GetCardViewRenderer(mastery.BaseCard->Id);
    if (!card)
        return;

    auto badge = SceneObject::FromTemplate(flyingMultiplierCollection, Object());
    badge->SetPosition(card->Object().Position());
    auto content = badge->Get<MultiplierCollectingAnimation>();
    content->SetImage(mastery.CardFilter.TargetColor);
    content->SetData(points);

    auto destroyBadge = [badge] { badge->Destroy(); };
    TweenExtensions::DoFullAlpha(badge, /*alpha=*/0, /*duration=*/0.4f, /*initialAlpha=*/1, Ease::OutSine, /*delay=*/0.4f);
    Tween::LocalMoveY(badge, badge->LocalPosition().y + 100, 0.8f).Ease(Ease::OutSine).OnComplete({*badge, destroyBadge});
}
