#include "View/Level/Mechanics/CardsMastery/CardsMasteryViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"
#include "View/CardsMastery/MultiplierCollectingAnimation.h"
#include "View/Level/LevelViewController.h"

COMPONENT(CardsMasteryViewController, LevelPart, flyingMultiplierCollection)

void CardsMasteryViewController::Initialize(LevelViewController& level) { _levelViewController = level; }

void CardsMasteryViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto& mastery = _levelViewController->SolitaireEngine().Rule<CardsMasteryLevelController>();
    if (action.IsChildAction() || mastery.LastClaimedPoints <= 0)
        return;
    int32_t points = std::exchange(mastery.LastClaimedPoints, 0);
    auto card = _levelViewController->GetCardViewRenderer(mastery.BaseCard->Id);
    if (!card)
        return;
    auto flight = SceneObject::FromTemplate(flyingMultiplierCollection, Object());
    flight->SetPosition(card->Object().Position());
    auto badge = flight->Get<MultiplierCollectingAnimation>();
    badge->SetImage(mastery.CardFilter.TargetColor);
    badge->SetData(points);
    TweenExtensions::DoFullAlpha(flight, 0, 0.4f, 1, Ease::OutSine, 0.4f);
    Tween::LocalMoveY(flight, flight->LocalPosition().y + 100, 0.8f).Ease(Ease::OutSine).OnComplete({*flight, [flight] {
                                                                                                         flight->Destroy();
                                                                                                     }});
}
